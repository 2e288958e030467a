import { type CSSProperties, type ReactNode, useEffect, useMemo, useState } from 'react';
import { ControlField, type Controls, type ValuesOf } from './controls';
import type { WidgetContext, WidgetSpec } from './widget';
import './kit.css';

interface CalculatorParts<Set extends Controls, Figures extends object> {
  t: string;
  tag: string;
  controls: Set;
  /** How many controls at most stand in a row, where neighbours belong together. */
  columns?: number;
  /** A line under the controls. */
  note?: string;
  /** All that follows from the controls. It stands before what uses it, so that the types follow. */
  work: (values: ValuesOf<Set>) => Figures;
  /** The exercise, judged by the figures. */
  chal: { text: string; test: (figures: Figures) => boolean };
  /** Shows the figures: tiles, advice and charts. */
  Result(figures: Figures): ReactNode;
}

/** A calculator that works everything out anew with every change of a control. */
export interface Calculator<Set extends Controls = Controls, Figures extends object = object>
  extends WidgetSpec,
    Pick<CalculatorParts<Set, Figures>, 'controls' | 'work' | 'Result'> {}

export function calculator<Set extends Controls, Figures extends object>(
  parts: CalculatorParts<Set, Figures>,
): Calculator<Set, Figures> {
  const { t, tag, chal, controls, work, Result } = parts;
  return { t, tag, chal, controls, work, Result, mount: (context) => <LiveCalculator parts={parts} {...context} /> };
}

/** What the controls of a calculator open with. */
export function openingValues<Set extends Controls>(controls: Set): ValuesOf<Set> {
  return Object.fromEntries(Object.entries(controls).map(([name, { value }]) => [name, value])) as ValuesOf<Set>;
}

interface LiveCalculatorProps<Set extends Controls, Figures extends object> extends WidgetContext {
  parts: CalculatorParts<Set, Figures>;
}

function LiveCalculator<Set extends Controls, Figures extends object>({
  parts: { controls, columns, note, work, Result },
  report,
}: LiveCalculatorProps<Set, Figures>) {
  const [values, setValues] = useState(() => openingValues(controls));
  const figures = useMemo(() => work(values), [work, values]);
  useEffect(() => report(figures), [report, figures]);
  return (
    <>
      <div className="ctrls" style={{ '--columns': columns } as CSSProperties}>
        {Object.entries(controls).map(([name, control]) => (
          <ControlField
            key={name}
            control={control}
            value={values[name]}
            onChange={(value) => setValues({ ...values, [name]: value })}
          />
        ))}
      </div>
      {note && <p className="muted sm">{note}</p>}
      <Result {...figures} />
    </>
  );
}
