/*
 * Turns raw stored data about the 4D model into typed records by means of shapes, functions that
 * take an unknown value and give back a sound one or nothing. storedModelParts hands each stored
 * list to the shape of its records, while aModelIssue is exported for use on its own. The shapes
 * are constants built when the module loads, so a small one has to stand above the larger ones
 * that use it.
 */
import {
  aColor,
  aFlag,
  aNumberFrom,
  aText,
  distinctRecords,
  listOf,
  numbersOf,
  oneOf,
  orNull,
  recordOf,
  recordOver,
  recordWith,
  type Shape,
} from '../basics/shapes';
import { dedupeLinks } from '../core/model/linking/element-links';
import { standardProfiles, visiblePhase } from '../core/model/profiles';
import type {
  AppearanceProfile,
  ClipBox,
  ElementGroup,
  ElementLink,
  ElementName,
  ElementSegment,
  EquipmentPath,
  Landmark,
  LinkRule,
  ModelBox,
  ModelIssue,
  PhaseAppearance,
  Point3,
} from '../core/model/records';

type ListName = 'links' | 'rules' | 'profiles' | 'segments' | 'groups' | 'paths';

/**
 * The 4D lists of a stored project, whatever was stored. A record that does not say what it is about is left out, as
 * is the second with one id; other damaged fields take their defaults.
 */
export function storedModelParts(stored: Partial<Record<ListName, unknown>>) {
  // Read ahead of the rest, because an empty result, be it from a missing or a wholly damaged
  // list, calls for the standard profiles.
  const profiles = distinctRecords(aProfile, stored.profiles);
  // Links have no id to be told apart by, hence dedupeLinks in place of distinctRecords. The
  // standard profiles are cloned so that a change to one project's profiles cannot reach the
  // shared constants.
  return {
    links: dedupeLinks(listOf(aLink)(stored.links) ?? []),
    rules: distinctRecords(aRule, stored.rules),
    profiles: profiles.length > 0 ? profiles : structuredClone([...standardProfiles]),
    segments: distinctRecords(aSegment, stored.segments),
    groups: distinctRecords(aGroup, stored.groups),
    paths: distinctRecords(aPath, stored.paths),
  };
}

const aFraction = aNumberFrom(0, 1);
const aRange = numbersOf<[number, number]>(2, aFraction);
/** Further out than any site lies, and near enough for the length of a path to be a number. */
export const aPoint = numbersOf<Point3>(3, aNumberFrom(-1e12, 1e12));
/**
 * A value that is no list gives an empty set and so [], never undefined; ['a', 'b', 'a'] gives
 * ['a', 'b'].
 */
const elementIds: Shape<string[]> = (value) => [...new Set(listOf(aText)(value))];

const aLink = recordWith<ElementLink>(
  { elementId: aText, activityId: aText, profileId: aText },
  ['elementId', 'activityId'],
  () => ({ profileId: 'install' }),
);

const aRule = recordWith<LinkRule>(
  {
    id: aText,
    elementProperty: aText,
    activityField: aText,
    match: oneOf(['equals', 'contains', 'startsWith']),
    caseSensitive: aFlag,
    profileId: aText,
  },
  ['id', 'elementProperty', 'activityField'],
  () => ({ match: 'equals', caseSensitive: false, profileId: 'install' }),
);

const aPhase = recordOver<PhaseAppearance>(visiblePhase(), {
  visible: aFlag,
  color: orNull(aColor),
  transparency: aFraction,
});

/**
 * A profile without a sound action finds its defaults by id: { id: 'remove' } takes after the
 * standard profile whose action is 'remove', and an id that matches no action takes after the
 * first one. The name is set after the spread, so it falls back to the id and not to the name of
 * the standard profile.
 */
const aProfile = recordWith<AppearanceProfile>(
  {
    id: aText,
    name: aText,
    action: oneOf(['install', 'remove', 'temporary', 'maintain', 'neutral']),
    before: aPhase,
    active: aPhase,
    after: aPhase,
    progressiveFade: aFlag,
    growth: oneOf(['none', 'bottom-up', 'top-down', 'west-east', 'east-west', 'south-north', 'north-south']),
  },
  ['id'],
  ({ id, action }) => ({
    ...structuredClone(standardProfiles.find((profile) => profile.action === (action ?? id)) ?? standardProfiles[0]),
    name: id,
  }),
);

/**
 * The parent, the axis and both fractions have no default, so a segment that lacks one is left
 * out; a missing box just stays missing.
 */
const aSegment = recordWith<ElementSegment>(
  {
    id: aText,
    parentId: aText,
    name: aText,
    axis: oneOf(['x', 'y', 'z']),
    from: aFraction,
    to: aFraction,
    box: recordOf<ClipBox>({ x: aRange, y: aRange, z: aRange }, []),
  },
  ['id', 'parentId', 'axis', 'from', 'to'],
  () => ({ name: 'Part' }),
);

const aGroup = recordWith<ElementGroup>({ id: aText, name: aText, color: aColor, elementIds }, ['id', 'name'], () => ({
  color: '#7c3aed',
  elementIds: [],
}));

const aPath = recordWith<EquipmentPath>(
  { id: aText, name: aText, activityId: aText, elementIds, points: listOf(aPoint), orient: aFlag },
  ['id', 'activityId'],
  () => ({ name: 'Path', elementIds: [], points: [], orient: false }),
);

export const aModelIssue = recordWith<ModelIssue>(
  {
    origin: aPoint,
    box: recordOf<ModelBox>({ min: aPoint, max: aPoint }, ['min', 'max']),
    names: listOf(
      recordOf<ElementName>({ id: aText, name: aText, number: aNumberFrom(0, 1e9) }, ['id', 'name', 'number']),
    ),
    landmarks: listOf(recordOf<Landmark>({ mark: aText, min: aPoint, max: aPoint }, ['mark', 'min', 'max'])),
  },
  ['origin', 'box'],
  () => ({ names: [], landmarks: [] }),
);
