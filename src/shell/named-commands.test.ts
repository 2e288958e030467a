import { expect, test } from 'vitest';
import { fixOf } from '../dashboards/setup/readiness-fixes';
import { fileCommands } from '../fourd/header';
import { formatRibbonTab, ribbonTabs } from '../msp/ribbon/ribbon-tabs';
import { p6Menus } from '../p6/frame/menus';

/** What the menus of the P6 layout, the tabs of the ribbon and the menu of the 4D layout hold, as texts. */
const held = {
  p6: new Map(p6Menus.map(([title, items]) => [title, JSON.stringify(items())])),
  msp: new Map([...ribbonTabs, formatRibbonTab].map(({ label, groups }) => [label, JSON.stringify(groups)])),
  '4d': new Map([['File', JSON.stringify(fileCommands)]]),
};

const sources = Object.entries(
  import.meta.glob<string>(['../{p6,msp,enterprise}/**/*.{ts,tsx}', '!../**/*.test.ts'], {
    query: '?raw',
    import: 'default',
    eager: true,
  }),
);
const textsOf = (room: RegExp) =>
  sources.flatMap(([path, text]) => (room.test(path) ? text.replace(/\s+/g, ' ') : [])).join('\n');
/** The files whose texts are read in one layout alone. */
const screens = { p6: textsOf(/p6|enterprise\/(?!settings)/), msp: textsOf(/msp/), '4d': '' };

test.each(['p6', 'msp', '4d'] as const)('what is said in the %s layout names commands that it has', (layout) => {
  const fixes = ['baseline', 'dataDate', 'scheduled', 'progress', 'logic'].map((check) => fixOf(check, layout));
  const said = `${fixes.map(([place, rest]) => place + rest).join('\n')} ${screens[layout]}`;
  const named = [...said.matchAll(/(\w+) › (\w+( [A-Z]\w+| baseline)?)/g)].filter(([, menu]) => held[layout].has(menu));
  expect(named.length).toBeGreaterThan(1);
  expect(named.filter(([, menu, command]) => !held[layout].get(menu)?.includes(`"${command}`))).toEqual([]);
});
