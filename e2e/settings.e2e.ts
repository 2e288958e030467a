/*
 * Takes the first-start wizard and the settings dialog through the choice of layout, look and
 * storage place, with signing in and out. Where a server is needed, `answerAsServer` intercepts
 * the requests for status and account and records what was submitted. Its answers wait on a
 * promise that `holdBack` can replace, so a test decides when a sign-in completes. Many steps
 * compare what the screen says with the configuration kept in local storage, because the two must
 * agree after a reload as well.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRow, fromMenu, openBuilding, startInP6 } from './p6-screen';
import { failOnPageErrors, settings } from './screen';
import { offerStandIns } from './stand-ins';

test.beforeEach(failOnPageErrors);

const ada = { email: 'ada@site.example', name: 'Ada', role: 'admin' };
/**
 * The imitated server accepts this password alone and answers any other with status 401.
 */
const password = 'long enough';

const wizard = (page: Page) => page.getByRole('dialog', { name: 'Set up Vantrel' });
/**
 * `exact` applies to names given as strings. A pattern such as /^4D style/ ignores it and finds a
 * button whose label goes on after those words.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true });
/**
 * Parsing fails if nothing has been stored yet, so call this only after the application has
 * written its configuration.
 */
const storedConfig = (page: Page) => page.evaluate(() => JSON.parse(localStorage['vantrel.config.v1']));

/** Answers as a Vantrel Server does at every address. It holds a sign-in back for as long as `delay` says. */
async function answerAsServer(page: Page, needsSetup: boolean) {
  // The test and the route handler share this object. `delay` starts out resolved, so answers come
  // at once unless a test replaces it.
  const server = { signIns: [] as object[], delay: Promise.resolve() };
  await page.route('**/api/status', (route) => route.fulfill({ json: { needsSetup, pdf: false } }));
  // Only one of the two account addresses is answered. With `needsSetup` false, for example, a
  // request to set up would pass through to the real host.
  await page.route(needsSetup ? '**/api/setup' : '**/api/login', async (route) => {
    const account = route.request().postDataJSON();
    // Recorded before the wait and before the password is judged, so held-back and refused
    // attempts count too.
    server.signIns.push(account);
    await server.delay;
    if (account.password === password) await route.fulfill({ json: { token: 'secret', user: ada } });
    else await route.fulfill({ status: 401, json: { error: 'That does not open the door.' } });
  });
  return server;
}

/** Holds the server's sign-ins back until the result is called. */
function holdBack(server: { delay: Promise<void> }): () => void {
  // The empty function only gives the variable a value to begin with. A promise runs its executor
  // at once, so `release` is the real one by the time it is returned.
  let release = () => {};
  // A request that is already waiting keeps the promise it read, so hold back before submitting.
  server.delay = new Promise((resolve) => {
    release = resolve;
  });
  return release;
}

/**
 * Leaves the name field alone; a test that creates an administrator fills it in as well.
 */
async function submitAccount(page: Page, typedPassword = password): Promise<void> {
  await page.getByLabel('Email').fill(ada.email);
  await page.getByLabel('Password').fill(typedPassword);
  await page.keyboard.press('Enter');
}

/**
 * Keeps the proposed layout and the proposed address, which is that of the page itself, and ends
 * with the result of the check on screen. Routes must be set up before this is called.
 */
async function checkServerInWizard(page: Page): Promise<void> {
  await page.goto('/');
  await button(page, 'Next').click();
  await button(page, /^Vantrel Server/).click();
  await button(page, 'Check').click();
}

test.describe('the first start', () => {
  test.use({ storageState: { cookies: [], origins: [] } });

  test('the window is not seen before the wizard, which only its last step closes', async ({ page }) => {
    // The script is installed before the page's own scripts run. The observer's callback comes
    // after a batch of changes and before the browser paints, and `??=` keeps the first text only,
    // so this is what a user could have seen first.
    await page.addInitScript(() =>
      new MutationObserver(() => {
        if (document.querySelector('.app')) sessionStorage.firstSight ??= document.body.textContent;
      }).observe(document, { childList: true, subtree: true }),
    );
    await page.goto('/');
    // Waits for the wizard, as the stored text is read just once afterwards.
    await expect(button(page, /^4D style/)).toHaveAttribute('aria-pressed', 'true');
    expect(await page.evaluate(() => sessionStorage.firstSight)).toContain('How do you like to work?');

    // Neither keys that mean something to the application nor a click beside the dialog may get
    // past the wizard.
    for (const key of ['Escape', '?', 'Control+Alt+1', 'Control+o']) await page.keyboard.press(key);
    await page.mouse.click(5, 5);
    await button(page, /^P6 style/).click();
    // The second click of the pair must not skip the storage step, which is still shown
    // afterwards.
    await button(page, 'Next').dblclick();
    await expect(button(page, /^On this browser/)).toHaveAttribute('aria-pressed', 'true');
    await page.keyboard.press('Enter');
    await expect(page.getByRole('dialog')).toContainText('P6 style · This browser');
    // A list of texts must match in number too, so Start is the one button left.
    await expect(page.getByRole('dialog').getByRole('button')).toHaveText(['Start']);
    // The summary already names the P6 style, but the window behind keeps the 4D layout until
    // Start is pressed.
    await expect(page.locator('.app')).toContainClass('mode-4d');

    await button(page, 'Start').click();
    await expect(page.getByRole('menubar')).toBeVisible();
    await page.reload();
    await expect(page.getByRole('menubar')).toBeVisible();
    await expect(wizard(page)).toBeHidden();
  });

  test('a plain web host is told from a server', async ({ page, baseURL }) => {
    await checkServerInWizard(page);
    await expect(page.getByRole('alert')).toHaveText(`There is no Vantrel Server at ${baseURL}, or it cannot answer.`);
    // The form cannot be sent to an address where no server was found.
    await expect(button(page, 'Sign in')).toBeDisabled();
  });

  test('a new server gets its administrator, and the local place chosen after all is local', async ({ page }) => {
    const server = await answerAsServer(page, true);
    await checkServerInWizard(page);
    await page.getByLabel('Your name').fill('Ada');
    await submitAccount(page);
    await expect(wizard(page)).toContainText('4D style · Vantrel Server (');
    expect(server.signIns).toEqual([{ email: ada.email, name: 'Ada', password }]);
    // The sign-in is stored at once, yet `configured` stays false until Start, which is why the
    // reload below brings the wizard back.
    expect(await storedConfig(page)).toMatchObject({ configured: false, token: 'secret', serverPdf: false });

    await page.reload();
    await button(page, 'Next').click();
    await expect(button(page, /^Vantrel Server/)).toHaveAttribute('aria-pressed', 'true');
    // Going back to the local place must also drop the token and the user that the sign-in had
    // stored.
    await button(page, /^On this browser/).click();
    await button(page, 'Next').click();
    await expect(wizard(page)).toContainText('4D style · This browser');
    expect(await storedConfig(page)).toMatchObject({ storage: 'local', token: null, user: null });
  });

  test('a sign-in that answers after the local place was chosen changes nothing', async ({ page }) => {
    const release = holdBack(await answerAsServer(page, false));
    await checkServerInWizard(page);
    await submitAccount(page);
    // Chosen while the sign-in is still waiting, so the token that arrives later belongs to a
    // choice already given up and must not be stored.
    await button(page, /^On this browser/).click();
    release();
    // The password is cleared when the answer has arrived.
    await button(page, /^Vantrel Server/).click();
    await expect(page.getByLabel('Password')).toHaveValue('');
    expect(await storedConfig(page)).toMatchObject({ storage: 'local', token: null });
  });

  test('inside the desktop host the local place is its database', async ({ page }) => {
    // Init scripts take effect when a page loads, so this has to come before the navigation.
    await offerStandIns(page);
    await page.goto('/?stand-in=desktop');
    await button(page, 'Next').click();
    await button(page, /^On this computer/).click();
    await button(page, 'Next').click();
    await expect(wizard(page)).toContainText('4D style · This computer (local database)');
    await button(page, 'Start').click();

    await page.getByRole('button', { name: 'Settings' }).click();
    await page.getByRole('tab', { name: 'Data & sign-in' }).click();
    await expect(settings(page)).toContainText('Database file: Vantrel 4D/');
  });
});

test('the look changes at once and is kept; the dialog outlasts a change of layout and Escape', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'Edit', 'Interface Settings…');
  await button(page, 'Larger').click();
  const actualStart = activityRow(page, 'Ground Floor Slab').locator('.date').first();
  // Content wider than its cell would give a positive difference; zero means that the larger date
  // is not cut off.
  expect(await actualStart.evaluate((cell) => cell.scrollWidth - cell.clientWidth)).toBe(0);

  await page.getByRole('radio', { name: 'JetBrains Mono' }).check();
  await button(page, 'Comfortable').click();
  await button(page, /^4D style/).click();
  await expect(page.locator('.app')).toContainClass('mode-4d');
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark');
  // The 4D style has just turned the theme dark. Light is then chosen explicitly and must survive
  // the change back to the P6 style, as the stored configuration shows at the end.
  await button(page, 'Light').click();
  // The dialog must still be open after this, since the next two buttons are looked for inside it.
  await page.keyboard.press('Escape');
  await button(page, /^P6 style/).click();
  await button(page, 'Close').click();

  await page.reload();
  // The computed font holds both size and family, so one check covers two of the choices.
  await expect(page.locator('body')).toHaveCSS('font', /15px.*JetBrains Mono/);
  expect(await storedConfig(page)).toMatchObject({ mode: 'p6', theme: 'light', density: 'comfortable' });
});

test('without a server, Email leads to where one is connected, and to the pages that tell how', async ({ page }) => {
  await startInP6(page);
  await fromMenu(page, 'Admin', /^Email/);
  await button(page, 'Data & sign-in').click();
  await expect(settings(page).getByRole('tabpanel', { name: 'Data & sign-in' })).toBeFocused();
  await button(page, 'How to set up a shared folder').click();
  const guide = page.getByRole('dialog', { name: 'Keeping projects in a Google Drive or OneDrive folder' });
  await expect(guide.getByRole('link', { name: 'Google Cloud console' })).toBeVisible();
  await expect(guide).not.toContainText('npm run');
  // Takes away the guide alone; the next button is in the dialog beneath it.
  await page.keyboard.press('Escape');
  await button(page, 'How to run a server for your team').click();
  await expect(page.getByRole('dialog', { name: 'Running a Vantrel Server' })).toContainText('PostgreSQL');
});

test('signing in and out, with a wrong password and an impatient second press', async ({ page, baseURL }) => {
  const server = await answerAsServer(page, false);
  // In a window this low the message could end up below the visible part of the dialog, which the
  // check for the viewport would notice.
  await page.setViewportSize({ width: 1280, height: 600 });
  await startInP6(page);
  await fromMenu(page, 'Admin', 'Database…');
  await expect(button(page, 'Sign in')).toBeDisabled();
  await submitAccount(page, 'a guess');
  await expect(page.getByRole('alert')).toHaveText('That does not open the door.');
  await expect(page.getByRole('alert')).toBeInViewport();

  // Text is selected by a drag that ends outside the dialog.
  await page.getByLabel('Email').hover();
  await page.mouse.down();
  await page.mouse.move(5, 5);
  await page.mouse.up();

  // Held back only now, after the refused attempt was answered. The press on the button then falls
  // while the first request is still waiting.
  const release = holdBack(server);
  await submitAccount(page);
  await button(page, 'Sign in').click();
  release();
  await expect(settings(page)).toContainText(`Vantrel Server (${baseURL}) · signed in as ada@site.example (admin)`);
  await expect(settings(page).getByRole('status')).toHaveText('Connected.');

  await button(page, 'Sign out and use local storage').click();
  await expect(settings(page).getByRole('status')).toHaveText('Signed out. Now using local storage.');
  await expect(page.getByLabel('Password')).toHaveValue('');
  expect(await storedConfig(page)).toMatchObject({ storage: 'local', token: null, serverPdf: false });
  // One wrong password and one right one: the impatient second press sent nothing.
  expect(server.signIns).toHaveLength(2);

  // Here press and release both fall outside the dialog, which closes it, unlike the drag above
  // that began in a field.
  await page.mouse.click(5, 5);
  await expect(settings(page)).toBeHidden();
});

test('Escape closes the settings when the control that was used has gone, but not from a field', async ({ page }) => {
  await answerAsServer(page, false);
  await startInP6(page);
  await fromMenu(page, 'Admin', 'Database…');
  const pageOfTab = settings(page).getByRole('tabpanel');
  await submitAccount(page);
  // Signing in replaces the form that had the focus, so the panel takes it. Otherwise the keyboard
  // would be left outside the dialog.
  await expect(pageOfTab).toBeFocused();
  await button(page, 'Sign out and use local storage').click();
  await expect(pageOfTab).toBeFocused();
  await page.keyboard.press('Tab');
  // Looks for the focus on something inside the panel, so the panel itself does not count.
  await expect(pageOfTab.locator(':focus')).toHaveCount(1);
  // `press` focuses its target first. Escape from the field and from the button leaves the dialog
  // open, as each next target is still found; from the panel it closes.
  await page.getByLabel('Password').press('Escape');
  await button(page, 'Google Drive').press('Escape');
  await pageOfTab.press('Escape');
  await expect(settings(page)).toBeHidden();
});

test('a server without accounts is set up on its own page, also after the wizard', async ({ page, baseURL }) => {
  const server = await answerAsServer(page, true);
  await startInP6(page);
  await fromMenu(page, 'Admin', 'Database…');
  // The imitated server answers at every address, so nothing needs to listen here. A server
  // elsewhere without accounts yields just a link to its own page.
  await page.getByLabel('Server address').fill('http://127.0.0.1:8/');
  await submitAccount(page);
  await expect(settings(page).getByRole('status')).toContainText('This server has no accounts yet.');
  await expect(settings(page).getByRole('link')).toHaveAttribute('href', 'http://127.0.0.1:8/');

  await page.getByLabel('Server address').fill(baseURL!);
  await page.keyboard.press('Enter');
  await page.getByLabel('Your name').fill('Ada');
  // The earlier submission stopped at the status, so the typed password was not sent as an
  // account.
  expect(server.signIns).toEqual([]);
  await button(page, 'Create admin and connect').click();
  await expect(settings(page)).toContainText('signed in as ada@site.example (admin)');
  // Email and password were typed before the address changed, so this also shows that the form
  // kept them.
  expect(server.signIns).toEqual([{ email: ada.email, name: 'Ada', password }]);
});
