import { expect, test } from 'vitest';
import { fixOf } from '../dashboards/setup/readiness-fixes';
import { formatRibbonTab, ribbonTabs } from '../msp/ribbon/ribbon-tabs';
import { p6Menus } from '../p6/frame/menus';

/** What the menus of the P6 layout and the tabs of the ribbon hold, as texts. */
const held = {
  p6: new Map(p6Menus.map(([title, items]) => [title, JSON.stringify(items())])),
  msp: new Map([...ribbonTabs, formatRibbonTab].map(({ label, groups }) => [label, JSON.stringify(groups)])),
};

test.each(['p6', 'msp'] as const)('the checklist of Reports names commands that the %s layout has', (layout) => {
  const fixes = ['baseline', 'dataDate', 'scheduled', 'progress', 'logic'].map((check) => fixOf(check, layout));
  const named = [...fixes.join('\n').matchAll(/(\w+) › (\w+ [A-Z]\w+)/g)];
  expect(named.length).toBeGreaterThan(2);
  expect(named.filter(([, menu, command]) => !held[layout].get(menu)?.includes(`"${command}`))).toEqual([]);
});
