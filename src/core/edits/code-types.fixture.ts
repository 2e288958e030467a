import type { CodeType, CodeValue } from '../schedule/schedule';

/** A code type as "Name: A1 A2=description", with its scope as "Name@global" or "Name@<EPS node>". */
export function codeType(text: string): CodeType {
  const [title, values = ''] = text.split(':');
  const [name, place] = title.split('@');
  return {
    name,
    ...(place === 'global' ? { scope: 'global' } : place && { scope: 'eps', epsNode: place }),
    values: values
      .split(' ')
      .filter(Boolean)
      .map((one): CodeValue => {
        const [value, description] = one.split('=');
        return description ? { value, description } : { value };
      }),
  };
}

/** Code types as they are written for `codeType`. */
export function codeTypeTexts(types: readonly CodeType[]): string[] {
  return types.map(({ name, scope, epsNode, values }) => {
    const place = scope === 'eps' ? `@${epsNode}` : scope ? `@${scope}` : '';
    const texts = values.map(({ value, description }) => (description ? `${value}=${description}` : value));
    return [`${name}${place}:`, ...texts].join(' ');
  });
}
