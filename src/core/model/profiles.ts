/*
 * Builds the looks that an element takes before, during and after its work, and the profiles that
 * bundle three of them. The small phase builders return a new object at each call, so no two
 * profiles share one. Playback finds a link's profile by id, then copies the phase it needs before
 * altering it.
 */
import type { AppearanceProfile, PhaseAppearance } from './records';

export function visiblePhase(): PhaseAppearance {
  return { visible: true, color: null, transparency: 0 };
}

export function tintedPhase(color: string, transparency = 0): PhaseAppearance {
  return { visible: true, color, transparency };
}

export function hiddenPhase(): PhaseAppearance {
  return { visible: false, color: null, transparency: 0 };
}

/** The profiles that every project starts with. Users take copies. */
export const standardProfiles: readonly AppearanceProfile[] = [
  {
    id: 'install',
    name: 'Install',
    action: 'install',
    before: hiddenPhase(),
    active: tintedPhase('#2e9d4f', 0.25),
    after: visiblePhase(),
    progressiveFade: true,
  },
  {
    id: 'remove',
    name: 'Remove',
    action: 'remove',
    before: visiblePhase(),
    active: tintedPhase('#d64545', 0.2),
    after: hiddenPhase(),
    progressiveFade: false,
  },
  {
    id: 'temporary',
    name: 'Temporary',
    action: 'temporary',
    before: hiddenPhase(),
    active: tintedPhase('#e0a526', 0.35),
    after: hiddenPhase(),
    progressiveFade: false,
  },
  {
    id: 'maintain',
    name: 'Maintain',
    action: 'maintain',
    before: visiblePhase(),
    active: tintedPhase('#3b7dd8'),
    after: visiblePhase(),
    progressiveFade: false,
  },
  {
    id: 'neutral',
    name: 'Neutral',
    action: 'neutral',
    before: visiblePhase(),
    active: tintedPhase('#8a8f98'),
    after: visiblePhase(),
    progressiveFade: false,
  },
];

/**
 * `linkedStateAt` scales the transparency of the result and may add a clip to it. Without the
 * copy, each frame would change the profile itself, and the fade would build up.
 */
export function copyPhaseAppearance({ visible, color, transparency }: PhaseAppearance): PhaseAppearance {
  return { visible, color, transparency };
}

export function copyProfile(profile: AppearanceProfile, id: string, name: string): AppearanceProfile {
  // The deep clone keeps the copy's phases apart from those of the source. The new id and name
  // must follow the spread, or the old ones would win.
  return { ...structuredClone(profile), id, name };
}

/** The standard profiles and two kinds of installing in which the element grows into view. */
export function profilesWithGrowth(): AppearanceProfile[] {
  // Relies on the install profile being first in the list.
  const [install] = standardProfiles;
  // Spread after the copy to switch off the fade that install has. Otherwise, at progress 0.4, the
  // element would be clipped to 0.4 and also drawn at transparency 0.25 × 0.6 = 0.15.
  const growing = { progressiveFade: false } as const;
  return [
    ...structuredClone([...standardProfiles]),
    { ...copyProfile(install, 'install-pour', 'Install – pour west→east'), ...growing, growth: 'west-east' },
    { ...copyProfile(install, 'install-rise', 'Install – build up'), ...growing, growth: 'bottom-up' },
  ];
}

/** The profile with an id. The first stands in for one that is missing; a project always has one. */
export function profileOrFirst(profiles: readonly AppearanceProfile[], id: string | null): AppearanceProfile {
  // A null id matches no profile and so gives the first. The result is the list's own object, not
  // a copy.
  return profiles.find((profile) => profile.id === id) ?? profiles[0];
}
