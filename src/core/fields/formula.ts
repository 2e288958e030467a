/*
 * Turns the text of a formula into a function that works out a number for an activity, and picks
 * indicator colours from such numbers. Reading happens once: FormulaReader walks the text with a
 * single position, one method per rank of operator, and each method returns a closure over the
 * closures of its parts. Mistakes in the text and unknown fields therefore throw while compiling,
 * before an activity is looked at. Null stands for "no number" and spreads from any operand to the
 * whole result.
 */
import { roundTo } from '../../basics/numbers';
import type { Activity } from '../schedule/activity';
import type { IndicatorColor, IndicatorRule } from '../schedule/schedule';
import type { ColumnContext } from './column';

/** The number that a formula or a field gives for an activity; null when it has none. */
export type FormulaEvaluator = (activity: Activity, context: ColumnContext) => number | null;

/** Finds the field with a label; null when there is none. */
export type FieldLookup = (label: string) => FormulaEvaluator | null;

/** What formulas can call. Arguments beyond the ones named have no effect. */
const formulaFunctions: ReadonlyMap<string, (values: readonly number[]) => number> = new Map([
  ['min', (values) => values.reduce((a, b) => Math.min(a, b))],
  ['max', (values) => values.reduce((a, b) => Math.max(a, b))],
  ['abs', ([value]) => Math.abs(value)],
  ['round', ([value, decimals = 0]) => roundTo(value, decimals)],
]);

/**
 * Reads a formula such as "round([Budgeted Total Cost] / 8, 1)". Fails with a sentence that names the place of the
 * mistake, counted from 1 in the trimmed text.
 */
export function compileFormula(formula: string, lookup: FieldLookup): FormulaEvaluator {
  const text = formula.trim();
  if (text === '') throw new Error('Empty formula');
  const reader = new FormulaReader(text, lookup);
  const evaluate = reader.expression();
  // An expression stops at the first character it cannot use, so without this check "1 2" would
  // pass as 1.
  reader.expectEnd();
  return (activity, context) => {
    const value = evaluate(activity, context);
    // Very large operands can overflow to Infinity, or to NaN from there; both count as having no
    // number.
    return value !== null && Number.isFinite(value) ? value : null;
  };
}

const printedSigns: ReadonlyMap<string, string> = new Map([
  ['−', '-'],
  ['×', '*'],
  ['÷', '/'],
]);

type Operation = readonly [operator: string, operand: FormulaEvaluator];

class FormulaReader {
  /**
   * Index of the next character to read, shared by all methods. Each one leaves it just behind
   * what it has used, and fail reports it as the place of the mistake.
   */
  private position = 0;
  private readonly text: string;
  private readonly lookup: FieldLookup;

  constructor(text: string, lookup: FieldLookup) {
    this.text = text;
    this.lookup = lookup;
  }

  /**
   * Sums are the outermost rank: their operands are terms, which bind tighter. Brackets and
   * function arguments come back here.
   */
  expression(): FormulaEvaluator {
    return this.chain('+-', () => this.term());
  }

  expectEnd(): void {
    if (this.next() !== '') this.fail(`Unexpected "${this.next()}"`);
  }

  private term(): FormulaEvaluator {
    return this.chain('*/', () => this.factor());
  }

  /** Operands with operators of one rank between them, worked out from left to right. */
  private chain(operators: string, operand: () => FormulaEvaluator): FormulaEvaluator {
    const first = operand();
    const rest: Operation[] = [];
    // The test for the end is needed because every string includes the empty one; at the end of
    // the text the loop would otherwise go on and ask for another operand.
    while (this.next() !== '' && operators.includes(this.operator())) {
      const operator = this.operator();
      this.position++;
      rest.push([operator, operand()]);
    }
    // A lone operand is handed on as it is, which spares a wrapper for every rank it passes
    // through.
    return rest.length === 0 ? first : (activity, context) => evaluateChain(first, rest, activity, context);
  }

  /**
   * Reads one operand: a bracketed expression, a negated factor, a field, a number or a call,
   * tried in that order.
   */
  private factor(): FormulaEvaluator {
    const next = this.next();
    if (next === '') this.fail('Formula ends early');
    if (next === '(') {
      this.position++;
      const inner = this.expression();
      this.close();
      return inner;
    }
    if (this.operator() === '-') {
      this.position++;
      // The sign takes just the next factor, so -2 * 3 is (-2) * 3, and signs can follow each
      // other, as in 2 - -3.
      const operand = this.factor();
      return (activity, context) => {
        const value = operand(activity, context);
        return value === null ? null : -value;
      };
    }
    if (next === '[') return this.field();
    // Digits must follow a point: of "1." just the 1 is read, and the point is then reported as
    // unexpected.
    const number = this.match(/\d+(?:\.\d+)?|\.\d+/y);
    if (number !== null) {
      const value = Number(number);
      return () => value;
    }
    return this.call();
  }

  private field(): FormulaEvaluator {
    // The label ends at the first closing bracket, so it cannot contain one. The position stays on
    // the opening bracket until the field is found, which makes both messages point there.
    const end = this.text.indexOf(']', this.position);
    if (end < 0) this.fail('Missing ]');
    const label = this.text.slice(this.position + 1, end).trim();
    const field = this.lookup(label);
    if (!field) this.fail(`Unknown field [${label}]`);
    this.position = end + 1;
    return field;
  }

  private call(): FormulaEvaluator {
    const start = this.position;
    const name = this.match(/[a-z]+/iy) ?? '';
    const apply = formulaFunctions.get(name.toLowerCase());
    if (!apply) {
      // Goes back to the start of the word, so that "foo(1)" is faulted at its f and not behind
      // it. A character that starts no operand at all, such as a stray ")", also ends up here.
      this.position = start;
      this.fail(`Unexpected "${this.next()}"`);
    }
    if (this.next() !== '(') this.fail(`Expected ( after ${name}`);
    const operands: FormulaEvaluator[] = [];
    // Each round steps over the opening bracket or a comma and then demands an expression. There
    // is thus at least one argument, without which the reduce calls of min and max would throw.
    do {
      this.position++;
      operands.push(this.expression());
    } while (this.next() === ',');
    this.close();
    return (activity, context) => {
      const values: number[] = [];
      for (const operand of operands) {
        const value = operand(activity, context);
        // One missing argument empties the whole call: max([blank], 1) is null, not 1.
        if (value === null) return null;
        values.push(value);
      }
      return apply(values);
    };
  }

  private close(): void {
    if (this.next() !== ')') this.fail('Missing )');
    this.position++;
  }

  /** The next character after blanks; empty at the end. */
  private next(): string {
    // Blanks are skipped for good, so next can be asked repeatedly without changing the answer,
    // and messages point at the character itself. At the end charAt gives an empty text, which
    // stops the loop.
    while (/\s/.test(this.text.charAt(this.position))) this.position++;
    // A code point, not a single unit, so a character made of two units is quoted whole in a
    // message.
    const code = this.text.codePointAt(this.position);
    return code === undefined ? '' : String.fromCodePoint(code);
  }

  /** The same, with the signs of the printed page as those of the keyboard. */
  private operator(): string {
    // Translation is kept apart from next, so a message quotes the sign as it was typed.
    const next = this.next();
    return printedSigns.get(next) ?? next;
  }

  /**
   * Reads a form at the current position and moves past it; on null nothing has moved. The form
   * must be sticky (flag y), as otherwise lastIndex is ignored and a match further on would count.
   */
  private match(form: RegExp): string | null {
    form.lastIndex = this.position;
    const found = form.exec(this.text)?.[0] ?? null;
    this.position += found?.length ?? 0;
    return found;
  }

  private fail(message: string): never {
    throw new Error(`${message} at position ${this.position + 1}`);
  }
}

function evaluateChain(
  first: FormulaEvaluator,
  rest: readonly Operation[],
  activity: Activity,
  context: ColumnContext,
): number | null {
  // Starts from the first operand and applies the rest in turn: 10 - 2 - 6 goes 8, then 2.
  // Products inside a sum are already single operands here, as term has read them.
  let value = first(activity, context);
  for (const [operator, evaluate] of rest) {
    const operand = evaluate(activity, context);
    if (value === null || operand === null) return null;
    if (operator === '+') value += operand;
    else if (operator === '-') value -= operand;
    else if (operator === '*') value *= operand;
    else if (operand === 0) return null;
    else value /= operand;
  }
  return value;
}

/** The colour that a rule gives an activity: of the first comparison that holds. */
export function indicatorOf(
  { field, rules, otherwise }: IndicatorRule,
  lookup: FieldLookup,
): (activity: Activity, context: ColumnContext) => IndicatorColor | '' {
  // The field is looked up once for all activities. If it does not exist, each activity gets the
  // empty colour, just as one without a value does.
  const evaluate = lookup(field);
  return (activity, context) => {
    const value = evaluate?.(activity, context) ?? null;
    if (value === null) return '';
    return rules.find((rule) => holds(value, rule.op, rule.value))?.color ?? otherwise ?? '';
  };
}

/**
 * Limits are compared exactly, without rounding: 40 is not below 40, and "=" needs the very same
 * number. An operator not listed above counts as "greater than".
 */
function holds(value: number, operator: IndicatorRule['rules'][number]['op'], limit: number): boolean {
  switch (operator) {
    case '<':
      return value < limit;
    case '<=':
      return value <= limit;
    case '=':
      return value === limit;
    case '>=':
      return value >= limit;
    default:
      return value > limit;
  }
}
