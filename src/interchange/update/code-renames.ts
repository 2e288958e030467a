import type { CodeType, Schedule } from '../../core/schedule/schedule';
import { type CodeNames, newCodeNames } from '../xer/code-names';

type Codes = Record<string, string>;

/** An issue of a project in which codes are called what their types and values were renamed to here. */
export function withCodesAsCalled<Issue extends Partial<Schedule>>(issue: Issue, own: Schedule): Issue {
  const ofActivities = calledAsIn(own.codeTypes, issue.codeTypes);
  const ofResources = calledAsIn(own.resourceCodeTypes, issue.resourceCodeTypes);
  const withCodes = <Item extends { codes?: Codes }>(items: Item[] = [], rename: (codes: Codes) => Codes): Item[] =>
    items.map((item) => (item.codes ? { ...item, codes: rename(item.codes) } : item));
  return {
    ...issue,
    ...(ofActivities && {
      codeTypes: ofActivities.types,
      activities: withCodes(issue.activities, ofActivities.rename),
    }),
    ...(ofResources && {
      resourceCodeTypes: ofResources.types,
      resources: withCodes(issue.resources, ofResources.rename),
    }),
  };
}

/** Null when no type and no value has another name. */
function calledAsIn(own: readonly CodeType[] = [], types: readonly CodeType[] = []) {
  const isRenamed = own.some(({ nameInFile, values }) => nameInFile || values.some((value) => value.nameInFile));
  if (!isRenamed || types.length === 0) return null;
  const codes = types.flatMap(({ name, values }) => values.map(({ value }) => ({ type: name, value })));
  const names: CodeNames = {
    types: new Map(types.map(({ name }) => [name, name])),
    values: new Map(codes.map((code) => [JSON.stringify(code), code])),
  };
  const calledNow = newCodeNames(names, own);
  return {
    types: types.map((type) => ({
      ...type,
      name: calledNow(type.name, '').type,
      values: type.values.map((one) => ({ ...one, value: calledNow(type.name, one.value).value })),
    })),
    rename: (texts: Codes): Codes =>
      Object.fromEntries(
        Object.entries(texts).map(([name, text]) => {
          const { type, value } = calledNow(name, text);
          return [type, value];
        }),
      ),
  };
}
