// Takes the pictures of the README and of docs/ anew, from the built application.
import { chromium } from '@playwright/test';
import { build, preview } from 'vite';
import { browserOptions, installChromium } from './chromium.mjs';

/** Each shows the sample substation after scheduling, in a browser that has kept these settings. */
const pictures = [
  {
    name: 'activities',
    height: 860,
    kept: {
      'vantrel.config.v1': { configured: true, mode: 'p6' },
      'vantrel.p6.layout.v1': { bars: { relationships: true }, lowerTab: 'relationships', lowerHeight: 200 },
    },
    // The F9 that showSample has just pressed brings up a dialog here. Enter confirms it, and must
    // not come before the dialog is there to take it.
    arrange: async (page) => {
      await page.getByRole('dialog', { name: 'Schedule' }).waitFor();
      await page.keyboard.press('Enter');
      await page.locator('.p6t-row').getByText('E-2040').click();
    },
  },
  {
    name: 'tasks',
    height: 860,
    kept: {
      'vantrel.config.v1': { configured: true, mode: 'msp' },
      'vantrel.msp.ui.v1': { format: { criticalTasks: true }, pxPerDay: 2, sheetWidth: 740 },
    },
    arrange: async (page) => {
      await page.locator('.msp-row').getByText('Transformer foundations').click();
      await page.getByRole('button', { name: 'Scroll to Task' }).click();
    },
  },
  {
    name: 'sequence',
    height: 900,
    kept: { 'vantrel.config.v1': { configured: true, mode: '4d', theme: 'light' } },
    arrange: async (page) => {
      for (const band of ['General', 'Engineering', 'Procurement'])
        await page.locator('.wbs', { hasText: band }).click();
      await page.getByRole('tab', { name: 'Display' }).click();
      for (let week = 0; week < 13; week++) await page.getByRole('button', { name: 'Forward 1 week' }).click();
      // Wheel events go to where the mouse stands, so it must be over the canvas first. Four
      // notches of -120 make 480 pixels upwards.
      await page.locator('.viewport canvas').hover({ position: { x: 300, y: 345 } });
      for (let notch = 0; notch < 4; notch++) await page.mouse.wheel(0, -120);
      await page.waitForTimeout(3000);
    },
  },
  {
    name: 'film',
    height: 900,
    kept: { 'vantrel.config.v1': { configured: true, mode: '4d', theme: 'light' } },
    arrange: async (page) => {
      const button = (name) => page.getByRole('button', { name, exact: true });
      for (let week = 0; week < 3; week++) await button('Forward 1 week').click();
      await page.getByRole('separator', { name: 'Width of the schedule pane' }).focus();
      for (let step = 0; step < 14; step++) await page.keyboard.press('ArrowLeft');
      await button('Animation').click();
      await button('New').click();
      await page.locator('.viewport canvas').hover({ position: { x: 460, y: 260 } });
      for (let notch = 0; notch < 5; notch++) await page.mouse.wheel(0, -120);
      await page.waitForTimeout(2000);
      const ruler = page.locator('.anim-ruler');
      const { width } = await ruler.boundingBox();
      // The clicks fall at shares of the measured width: on a ruler 1000 pixels wide, at 350 and
      // 620. Each round clicks the ruler first, then sends the key to the canvas, and keys the
      // camera a second later.
      for (const share of [0.35, 0.62]) {
        await ruler.click({ position: { x: width * share, y: 8 } });
        await page.locator('.viewport canvas').press('d');
        await page.waitForTimeout(1000);
        await button('Key camera').click();
      }
      await page.waitForTimeout(2000);
      await page.keyboard.press('F9');
    },
  },
  {
    name: 'tracking',
    height: 560,
    kept: { 'vantrel.config.v1': { configured: true, mode: 'p6' } },
    arrange: async (page) => {
      await page.keyboard.press('Escape');
      // Returns a function, so an entry is reached by entry(menu, name)(): each call opens the
      // menu again and yields a locator that is not yet clicked.
      const entry = (menu, name) => async () => {
        await page.getByRole('menubar').getByRole('menuitem', { name: menu, exact: true }).click();
        return page.getByRole('menu').getByRole('menuitem', { name });
      };
      const samples = await (await entry('File', /^Sample/)()).allTextContents();
      await page.keyboard.press('Escape');
      for (const sample of samples) {
        await (await entry('File', sample)()).click();
        await page.keyboard.press('F9');
        await page.getByRole('dialog', { name: 'Schedule' }).waitFor();
        await page.keyboard.press('Enter');
        await page.getByText('Scheduled: finish').waitFor();
        // The wait for the saved text keeps the loop from opening the next sample before this one
        // is stored.
        await page.keyboard.press('ControlOrMeta+s');
        await page
          .locator('.p6-status')
          .getByText(/^Saved /)
          .waitFor();
      }
      await page.getByRole('button', { name: 'Tracking', exact: true }).click();
      await page.locator('.p6-panetools select').first().selectOption('Project Gantt by EPS');
      await page.getByText(`${samples.length} projects`, { exact: true }).waitFor();
      await page.keyboard.press('F9');
      await page.keyboard.press('Enter');
    },
  },
  {
    name: 'reports',
    height: 1010,
    kept: { 'vantrel.config.v1': { configured: true, mode: '4d', theme: 'light' } },
    arrange: async (page) => {
      await page.getByText('Scheduled: finish').waitFor();
      await page.getByRole('radio', { name: 'Reports' }).click();
      await page.locator('.dash-new', { hasText: 'Planning dashboard' }).click();
      await page.getByRole('button', { name: 'Done' }).click();
      await page.locator('.kind-phasecurves').waitFor();
    },
  },
  {
    name: 'tour',
    width: 1440,
    height: 860,
    kept: {
      'vantrel.config.v1': { configured: true, mode: 'p6', theme: 'light' },
      'vantrel.training.v1': { done: { tour: true, activity: true }, lessonId: 'cpm', step: 2 },
    },
    arrange: async (page) => {
      await page.getByRole('dialog', { name: 'Schedule' }).waitFor();
      await page.keyboard.press('Enter');
      await page.locator('.lesson-spotlight').waitFor();
      // The card glides to its place.
      await page.waitForTimeout(500);
    },
  },
];

// The order matters: a missing browser ends the script before the build is made, browserOptions
// can then find what was installed, and the preview serves what the build wrote.
installChromium();
await build({ logLevel: 'warn' });
const server = await preview({ preview: { port: 4188, host: '127.0.0.1' }, logLevel: 'error' });
const browser = await chromium.launch(browserOptions());
// The pictures are taken one after another in one browser. The first failure ends the loop, but
// browser and server are still closed.
try {
  for (const picture of pictures) await take(picture);
} finally {
  await browser.close();
  await server.close();
}

/**
 * Each page from browser.newPage has a context of its own, so the settings kept for one picture do
 * not reach the next. Height has no default: an entry must give it.
 */
async function take({ name, width = 1600, height, kept, arrange }) {
  const page = await browser.newPage({ viewport: { width, height }, locale: 'en-GB' });
  // Runs in the page before its own scripts, so the application finds the settings when it starts.
  // It cannot see the variables of this module, which is why the settings are handed over as an
  // argument.
  await page.addInitScript((settings) => {
    for (const [key, value] of Object.entries(settings)) localStorage.setItem(key, JSON.stringify(value));
  }, kept);
  // Vite takes another port when 4188 is in use, so the address is asked of the server.
  await page.goto(server.resolvedUrls.local[0]);
  await showSample(page, arrange);
  await page.mouse.move(0, 0);
  await page.screenshot({ path: `docs/${name}.png` });
  console.log(`docs/${name}.png`);
}

/**
 * Opens the sample, presses F9 to schedule it, lets the picture's own steps run and returns only
 * when the finish is shown. That wait comes last because in some modes it is arrange that confirms
 * the scheduling.
 */
async function showSample(page, arrange) {
  await page.getByRole('button', { name: '220 kV GIS substation' }).click();
  // The rows have one of two classes, depending on the mode; the first of either shows that the
  // sample is open before F9 is pressed.
  await page.locator('.gantt-row, .msp-row').first().waitFor();
  await page.keyboard.press('F9');
  await arrange?.(page);
  await page.getByText('Scheduled: finish').waitFor();
}
