/** A builder with 150 questions, a list of 1,000 responses, and a word diff of 5,000 words. */
import { diffWords } from '@shared/surveys/word-diff';
import { snapshotOf } from '../demo/intake/form-snapshot';
import { signInAs } from '../e2e/support/sign-in';
import { withinAllowed, withinFrame, withinScreen } from './measuring/figure';
import { timeKeystroke } from './measuring/keystroke';
import { onApplication } from './measuring/on-application';
import { instant, list } from './measuring/sample-values';
import { median, milliseconds } from './measuring/times';

/**
 * Even questions are switches and odd ones text fields; the generated answers further down follow
 * the same rule.
 */
const form = (length: number) => ({
  version: '1.0.0',
  id: 'long',
  title: '',
  pages: [
    {
      id: 'page-1',
      elements: list(length, (n) => ({
        id: `q${n}`,
        name: `q${n}`,
        type: n % 2 ? ('text' as const) : ('switch' as const),
        title: `Question ${n}`,
      })),
    },
  ],
});

/** The slower of a text with every 25th word replaced, and one with nothing in common. */
async function wordDiff(): Promise<number> {
  // Replaces each word whose position is a multiple of `every`. Word 25 is "word25" in
  // `text(5000)` and "new2525" in `text(25)`. With 1 all words are replaced; with 5000 only the
  // first is, so that text serves as the original. Words repeat after 700 positions, which gives
  // the diff many equal words to sort out.
  const text = (every: number) =>
    list(5000, (n) => `${n % every ? 'word' : `new${every}`}${n % 700}${n % 12 ? '' : '.'}`).join(
      ' ',
    );
  const timeOf = (every: number) => milliseconds(() => diffWords(text(5000), text(every)));
  // One after the other, so the two diffs don't disturb each other's time.
  return Math.max(await timeOf(25), await timeOf(1));
}

/** Runs in the page: from a click until the rows of the responses are rendered. */
async function timeListing(button: HTMLElement): Promise<number> {
  const start = performance.now();
  button.click();
  // Looks only inside a tab that isn't hidden, because the list opened earlier for another survey
  // could still be in the document and would end the wait at once. The check runs once per frame,
  // so the time is exact to about a frame.
  while (
    !document.querySelector(
      ':not([hidden]) > [aria-labelledby^="tab:survey-responses"] li [aria-expanded]',
    )
  )
    await new Promise(requestAnimationFrame);
  return performance.now() - start;
}

export async function run() {
  // Done before the application opens, whose server would otherwise compete for this process.
  const diffing = await wordDiff();
  return onApplication('company', async (app) => {
    const { database, companyId: company_id } = app.server;
    const survey = database.write('surveys', {
      company_id,
      name: 'A long form',
      configuration: form(150),
    });
    const people = database.find('client_contracts', ({ status }) => status === 'active');
    // Each response carries the form as it was answered, here with 12 questions, though the survey
    // itself has 150.
    const metadata = { schema: snapshotOf(form(12)) };
    for (let n = 0; n < 1000; n++) {
      // Odd questions get a text and even ones a boolean, to fit the types in `form`. Response 7
      // has "answer 1" for q3, from 7 % 3, and true for q0.
      const answers = Object.fromEntries(
        list(12, (q) => [`q${q}`, q % 2 ? `answer ${n % q}` : n % 3 > 0]),
      );
      database.write('survey_responses', {
        company_id,
        survey_id: survey.id,
        user_id: people[n % 10]?.client_id,
        submitted_at: instant(n),
        answers,
        metadata,
      });
    }

    const page = await signInAs(app, 'owner');
    await page.locator('[data-coach-tour="nav-clients"]').click();
    await page.getByRole('button', { name: /^Aylin/ }).waitFor();
    app.tellWindows('language-changed', 'en');
    app.tellWindows('tab:open', {
      id: 'survey-list',
      type: 'survey-list',
      title: 'Surveys',
      params: {},
    });
    // Another survey first, so that loading the page's code is not part of the figure.
    await page
      .getByRole('row', { name: 'Startfragebogen' })
      .getByRole('button', { name: 'View responses' })
      .click();
    // This text shows that the other survey's page is up, and with it the code that the measured
    // click needs too.
    await page.getByText('Nobody answers the template itself').waitFor();
    await page.getByRole('tab', { name: 'Surveys' }).click();
    const row = page.getByRole('row', { name: 'A long form' });
    // The first sync runs in this process too, and is not what is measured.
    await app.server.journal.idle();
    // The clock runs inside the page, so the way between this process and the window isn't
    // counted.
    const listing = await row.getByRole('button', { name: 'View responses' }).evaluate(timeListing);

    await page.getByRole('button', { name: /^A long form/ }).click();
    // Numbering starts at 0, so this is the last of the 150 questions.
    await page.getByRole('button', { name: 'Question 149', exact: true }).click();
    const title = page.getByRole('textbox', { name: 'Question' });
    await title.focus();
    const keystrokes: number[] = [];
    // Sends "0" to "59", so each title differs from the one before.
    for (let count = 0; count < 60; count++)
      keystrokes.push(await title.evaluate(timeKeystroke, String(count)));

    return [
      withinFrame('a keystroke in a survey of 150 questions', median(keystrokes)),
      withinAllowed('listing 1,000 survey responses', listing, 300),
      withinScreen('a word diff of two texts of 5,000 words', diffing),
    ];
  });
}
