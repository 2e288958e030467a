/*
 * Follows a scheduled report from the server to the mailbox and compares it with what a user gets
 * by hand. The test builds the application with a sign-in, starts a server and a mailbox of its
 * own, and stores the mail account, project, dashboard and schedule before it runs the schedule.
 * The PDF is then held against the figures on the screen, and the workbook against the one that a
 * second user downloads.
 */
import { createHash } from 'node:crypto';
import { expect, test } from '@playwright/test';
import excel from 'exceljs';
import { openMailbox } from '../server/mail/mailbox.fixture';
import { addAccount, testSite } from '../server/server.fixture';
import { dashboardTemplates } from '../src/core/reports/dashboard/templates';
import { newReportSchedule } from '../src/core/reports/report-schedule';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { signInStorageKey } from '../src/interchange/team/sign-in-gate';
import { serverBackend } from '../src/storage/server-backend';
import { downloadedFile } from './files';
import { readPdf } from './pdf';
import { entry } from './reports-screen';
import { signedIn } from './team-server';
import { buildInto } from './web-host';

/**
 * Reduces a workbook to the values under each sheet name, so two files are compared by their
 * contents and not byte by byte.
 */
async function sheetsOf(content: string | Buffer) {
  const workbook = new excel.Workbook();
  await workbook.xlsx.load(Buffer.from(content).buffer as ArrayBuffer);
  return Object.fromEntries(workbook.worksheets.map((sheet) => [sheet.name, sheet.getSheetValues()]));
}

test('a dashboard arrives by mail as it is printed and exported by hand, also from a build with a sign-in', async ({
  browser,
}) => {
  // The same digest goes into the build, the server and later the storage of the browser, and
  // these have to agree.
  const digest = createHash('sha256').update('demo:open sesame').digest('hex');
  const application = await buildInto(test.info().outputPath('gated'), { VITE_SIGN_IN_DIGEST: digest });
  const site = await testSite();
  const mailbox = await openMailbox();
  try {
    const server = await site.start(application, digest);
    const { token, user } = await addAccount(server.services.database, 'admin', 'admin');
    const backend = serverBackend(server.url, token, user);
    await backend.setSmtp(mailbox.account);
    await backend.saveProject('gis', buildSampleProject('gis'));
    const template = dashboardTemplates.find(({ id }) => id === 'status')!.make(null);
    // Portrait is set here so that the shape of the PDF page can show whether the setting of the
    // dashboard reached it.
    const page = { ...template.page, orientation: 'portrait' as const };
    await backend.saveDashboard({ ...template, id: 'd', name: 'Weekly', projectId: 'gis', page });
    await backend.saveSchedule({ ...newReportSchedule('d'), id: 's', to: ['bob@site.example'] });
    // The mailbox is read right after this, so the run has to return once the mail is sent.
    expect(await backend.runScheduleNow('s')).toEqual({ status: 'sent', message: 'Sent to 1 recipient.' });

    const [pdf, workbook] = mailbox.mails[0].attachments;
    expect([pdf.filename, workbook.filename]).toEqual(['GIS-220_Weekly.pdf', 'GIS-220_Weekly.xlsx']);
    const { text, width, height } = await readPdf(pdf.content);
    expect(height).toBeGreaterThan(width);

    const ann = await signedIn(browser, server, 'ann');
    // Puts the digest where the sign-in looks for it, then reloads so that the application starts
    // with it. Both values are passed in because the function runs in the page and cannot see the
    // variables of the test.
    await ann.evaluate(([key, text]) => localStorage.setItem(key, text), [signInStorageKey, digest]);
    await ann.reload();
    await ann.getByRole('radio', { name: 'Reports' }).click();
    await entry(ann, 'Weekly').click();
    const figures = await ann.locator('.widget .kpi').allInnerTexts();
    // Makes sure that the loop below has something to compare.
    expect(figures.length).toBeGreaterThan(3);
    // The first line of a tile is its figure. The lines below it may be set differently in the
    // PDF, so they are left out.
    for (const figure of figures) expect(text).toContain(figure.split('\n')[0]);

    const byHand = await downloadedFile(ann, () => ann.getByRole('button', { name: 'Excel' }).click());
    expect(await sheetsOf(workbook.content)).toEqual(await sheetsOf(byHand.content));
  } finally {
    // Runs after a failed check too, so neither the server nor the mailbox is left behind.
    await site.remove();
    await mailbox.close();
  }
});
