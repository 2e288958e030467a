/*
 * Carries new names of activity code types through a schedule that still has the old ones. It
 * pairs old and new names by the ids in the file, settles a distinct name for each type, and then
 * applies the renames to the codes of activities, the leveling priorities and the labels in field
 * definitions. When no name in the file differs, the same schedule object comes back.
 */
import { distinctNames } from '../../basics/distinct-names';
import { withNamesChanged } from '../../basics/keyed-texts';
import { withSettings } from '../../basics/unchanged';
import { mapActivities } from '../../core/edits/change-activities';
import { withNewLabels } from '../../core/schedule/formula-labels';
import type { LevelingOptions } from '../../core/schedule/options';
import type { CodeType, Schedule } from '../../core/schedule/schedule';
import { activityCodeTables } from './codes';
import { typeNames } from './type-names';

/**
 * A schedule that was read when its activity code types had other names, by their ids in the file, with those that they have
 * now. Two types may have exchanged theirs. What was renamed here keeps its name.
 */
export function withTypesCalledAnew(schedule: Schedule, once: ReadonlyMap<string, string>): Schedule {
  const { projectId, sourceXer, codeTypes = [], udfDefs, levelingOptions } = schedule;
  const now = typeNames(sourceXer!, activityCodeTables, projectId);
  const inFile = new Map([...once].map(([id, name]) => [name, now.get(id)!]));
  if ([...inFile].every(([name, called]) => name === called)) return schedule;

  // A type with a `nameInFile` was renamed here, so its own name stands.
  const names = codeTypes.map(({ name, nameInFile }) => (nameInFile ? name : (inFile.get(name) ?? name)));
  const free = distinctNames(codeTypes.map(({ name: id }, place) => ({ id, name: names[place] })));
  const types = codeTypes.map((type): CodeType => {
    const name = free.get(type.name)!;
    // A type renamed from "Phase" to "Stage" stays "Stage", but notes "Phase (global)" if the
    // file's type is now called that.
    const nameInFile = inFile.get(type.nameInFile ?? type.name) ?? type.nameInFile ?? name;
    return withSettings(type, { name, nameInFile: nameInFile === name ? undefined : nameInFile });
  });

  // The later entries win: where a type here has the same old name as one in the file, its settled
  // name counts.
  const all = new Map([...inFile, ...free]);
  const called = new Map([...all].filter(([name, nameNow]) => name !== nameNow));
  // Each field is looked up once by its old name, so exchanged names do not turn back: "code:Phase
  // (project)" may become "code:Phase" while "code:Phase" becomes "code:Phase (global)".
  const fieldNow = (field: string) => {
    const name = field.startsWith('code:') && called.get(field.slice(5));
    return name ? `code:${name}` : field;
  };
  return withSettings(
    mapActivities(schedule, (activity) => {
      const codes = withNamesChanged(activity.codes, called);
      return codes === activity.codes ? activity : { ...activity, codes };
    }),
    {
      codeTypes: schedule.codeTypes && types,
      levelingOptions: levelingOptions && withFieldsCalled(levelingOptions, fieldNow),
      udfDefs: udfDefs?.map((field) => withNewLabels(field, called)),
    },
  );
}

function withFieldsCalled(
  options: Partial<LevelingOptions>,
  fieldNow: (field: string) => string,
): Partial<LevelingOptions> {
  const { priority, priorities } = options;
  return withSettings(options, {
    priority: priority && fieldNow(priority),
    priorities: priorities?.map((one) => ({ ...one, field: fieldNow(one.field) })),
  });
}
