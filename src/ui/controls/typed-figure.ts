/**
 * Watches what is typed and pasted into a number field. Browsers take any comma or point there for that of decimals, or drop
 * it: "1,250" would be 1.25 in one and "7,5" would be 75 in another. Here either mark stands before decimals, unless three
 * digits make it one for thousands. The point is always that of decimals in browsers that write it themselves.
 */
export function figureTyping() {
  let mayGroup = false;
  /** The text that has just lost a mark between thousands. One more digit, or one less, brings that back. */
  let marked = '';
  /** What the typing has come to. */
  let typed = '';

  /** Before the browser takes a text. */
  const beforeInput = (event: InputEvent) => {
    const { data } = event;
    const mark = data?.match(/[.,]/g)?.at(-1);
    if (!data || !mark) return;
    const field = event.target as HTMLInputElement;
    const hasCommas = writesCommas();
    // React keeps there what the field showed before. Its thousandths are typed again as they are shown.
    const hasThousandths = /\.\d{3}/.test(field.defaultValue);
    const hasRoom = field.max === '' || Number(field.max) >= 1000;
    mayGroup = (mark === ',' || hasCommas) && hasRoom && !hasThousandths;
    let text = hasCommas ? data : '.';
    if (data.length > 1) text = withoutGroups(data, mark, mayGroup);
    else if (field.value === typed && /\.\d{3}$/.test(typed)) {
      // A second mark tells that the first was for thousands.
      field.value = typed.replace('.', '');
      mayGroup = true;
    }
    marked = '';
    if (text === data) return;
    event.preventDefault();
    document.execCommand('insertText', false, text);
  };

  /** After it has. */
  const input = (field: HTMLInputElement) => {
    const text = field.value;
    const place = marked.indexOf('.');
    const joined = marked.replace('.', '');
    const isNext = Math.abs(text.length - joined.length) === 1 && (text.startsWith(joined) || joined.startsWith(text));
    const isGrouped = marked === '' && mayGroup && /^-?[1-9]\d*\.\d{3}$/.test(text);
    if (isGrouped) field.value = text.replace('.', '');
    else if (marked && isNext) field.value = `${text.slice(0, place)}.${text.slice(place)}`;
    marked = isGrouped ? text : '';
    typed = field.value;
  };

  const end = () => {
    mayGroup = false;
    marked = '';
    typed = '';
  };
  return { beforeInput, input, end };
}

/** A pasted figure without marks but a point before its decimals. */
function withoutGroups(text: string, lastMark: string, mayGroup: boolean): string {
  const place = text.lastIndexOf(lastMark);
  const isAlone = !/[.,]/.test(text.slice(0, place));
  const isForThousands = isAlone ? mayGroup && /[1-9]\d*[.,]\d{3}(?!\d)/.test(text) : text.indexOf(lastMark) < place;
  return text.slice(0, place).replace(/[.,]/g, '') + (isForThousands ? '' : '.') + text.slice(place + 1);
}

/** Whether the browser shows decimals behind a comma in number fields. Nothing but its complaints tells. */
function writesCommas(): boolean {
  const field = document.createElement('input');
  Object.assign(field, { type: 'number', lang: document.documentElement.lang, max: '0.5', value: '1' });
  return field.validationMessage.includes('0,5');
}
