/** Lists of records with ids that several projects share while they are open as one, each after those that its records refer to. */
export const identifiedLists = [
  'calendars',
  'shifts',
  'curves',
  'roles',
  'resources',
  'costAccounts',
  'obs',
  'fundingSources',
] as const;

/** Lists that go by name. */
export const namedLists = ['codeTypes', 'udfDefs', 'stepTemplates', 'notebookTopics'] as const;

export type IdentifiedList = (typeof identifiedLists)[number];
export type NamedList = (typeof namedLists)[number];

/** What projects that are opened as one have in common. */
export const mergedListFields: readonly (IdentifiedList | NamedList)[] = [...identifiedLists, ...namedLists];
