/*
 * Renders the response list with made-up submissions and checks what an opened row says about
 * them. The expected texts are German. Most cases open their row through linkedId, so following a
 * link is exercised along the way, and the submissions differ in what they record about the form
 * that was answered: nothing, a version hash with its questions, or a date that falls into the
 * term of an earlier form. getByText throws unless exactly one element matches, so a bare call is
 * already an assertion.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { withCache } from '@/test/with-cache';
import { toResponseDetail, toSurveyDetail } from '../../lib/survey-records';
import { ResponseList } from './response-list';

/**
 * No question has a label, so the tests look for the names themselves, such as "days". The last
 * one depends on the first: where is asked only if pain is true.
 */
const elements = [
  { type: 'switch', name: 'pain' },
  { type: 'number', name: 'days' },
  { type: 'text', name: 'where', required: true, visibleIf: '{pain} = true' },
];
const survey = toSurveyDetail({ id: 's', configuration: { pages: [{ elements }] } });
/**
 * Newest first, one a day: r0 falls on day 60 counted from 1 January, which is 1 March 2026, and
 * r50 on 10 January. With 50 rows to a page, 51 responses leave r50 alone on the second page. All
 * of them hold "Knee" although pain is false, and none records a form version.
 */
const responses = Array.from({ length: 51 }, (_, age) =>
  toResponseDetail({
    id: `r${age}`,
    user_id: 'u',
    submitted_at: new Date(Date.UTC(2026, 0, 60 - age)).toISOString(),
    answers: { pain: false, days: 0, where: 'Knee' },
  }),
);

it('follows a link and the stepper across pages, and hides an answer that was not asked for', async () => {
  // The list scrolls to a row that it reached by itself. A mock takes that call, since a test
  // document has no layout to scroll.
  Element.prototype.scrollIntoView = vi.fn();
  render(<ResponseList responses={responses} survey={survey} linkedId="r50" />, withCache());
  // false and 0 are real answers and must show as "Nein" and "0", not as missing. The question
  // where was hidden by its condition, so its stored "Knee" must stay out of sight, and it must
  // not be reported as a required question left open either.
  for (const text of ['Erste Einsendung', 'Nein', '0', 'Nicht gefragt']) screen.getByText(text);
  expect(screen.queryByText(/Knee|Pflichtfrage/)).toBeNull();
  // The step from r50 to r49 goes from the second page back to the first, so the list has to turn
  // the page by itself.
  await userEvent.click(screen.getByLabelText('Nächste Einsendung'));
  screen.getByText('Einsendung 2 von 51');
  // Neither r49 nor r50 says which version was answered, so the two cannot be compared.
  screen.getByText('Kein Vergleich möglich');
});

it('calls a response submitted once it was, and not while it is being filled in', () => {
  // Without submitted_at the response counts as begun only. The second row is the same response
  // with a date, so the badges differ for that reason alone.
  const begun = { id: 'r', user_id: 'u', answers: { days: 2 } };
  const both = [begun, { ...begun, id: 'old', submitted_at: '2026-01-05T08:00:00Z' }];
  const rows = both.map((row) => toResponseDetail(row));
  Element.prototype.scrollIntoView = vi.fn();
  render(<ResponseList responses={rows} survey={survey} linkedId="r" />, withCache());
  screen.getByText('days');
  // Only text is searched here. The tooltip on the dash of the submitted row does contain
  // "Einsendung", but it is a title attribute and does not match.
  expect(screen.queryByText(/Vergleich|Einsendung/)).toBeNull();
  expect(screen.getAllByText(/^(Begonnen|Eingereicht)$/).map((badge) => badge.textContent)).toEqual(
    ['Begonnen', 'Eingereicht'],
  );
});

it('shows the answer to a question that is new in this version of the form', () => {
  Element.prototype.scrollIntoView = vi.fn();
  // Index 0 becomes the newer submission, of 9 January, whose version asks for the wish. Index 1,
  // of 8 January, has another hash and no questions, which makes the wish new in r0.
  const versions = [{ wish: { label: 'Your wish', type: 'text' } }, {}].map((questions, age) =>
    toResponseDetail({
      id: `r${age}`,
      user_id: 'u',
      submitted_at: `2026-01-0${9 - age}T08:00:00Z`,
      answers: { wish: 'More rest' },
      metadata: { schema: { hash: `v${age}`, questions } },
    }),
  );
  render(<ResponseList responses={versions} survey={survey} linkedId="r0" />, withCache());
  expect(screen.getByText('Your wish').closest('li')?.textContent).toContain('More rest');
});

it('shows a first submission as it was answered, whatever became of the form since', () => {
  Element.prototype.scrollIntoView = vi.fn();
  // Today's form still has pain but no energy, and it has gained days and where. The label
  // recorded here must win over today's, and energy must be marked as no longer asked while its
  // answer 7 stays visible.
  const questions = {
    pain: { label: 'Any pain in May?', type: 'switch' },
    energy: { label: 'Your energy', type: 'slider' },
  };
  const first = toResponseDetail({
    id: 'first',
    user_id: 'u',
    submitted_at: '2026-05-31T08:00:00Z',
    answers: { pain: true, energy: 7 },
    metadata: { schema: { hash: 'May', questions } },
  });
  render(<ResponseList responses={[first]} survey={survey} linkedId="first" />, withCache());
  const shown = ['Any pain in May?', 'Wird nicht mehr gefragt', 'Your energy', '7'];
  for (const text of shown) screen.getByText(text);
  // Asked since then, so that nobody left them unanswered.
  expect(screen.queryByText(/^(days|where)$/)).toBeNull();
});

it('shows an answer although today another question, which came later, would decide on asking', () => {
  Element.prototype.scrollIntoView = vi.fn();
  // The recorded version knows nothing of pain, so today's condition on where must not be applied
  // to this answer.
  const questions = { where: { label: 'Where does it hurt?', type: 'text' } };
  const first = toResponseDetail({
    id: 'first',
    user_id: 'u',
    submitted_at: '2026-05-31T08:00:00Z',
    answers: { where: 'Knee' },
    metadata: { schema: { hash: 'May', questions } },
  });
  render(<ResponseList responses={[first]} survey={survey} linkedId="first" />, withCache());
  screen.getByText('Knee');
});

it('opens the files of both submissions', async () => {
  Element.prototype.scrollIntoView = vi.fn();
  // Every fetch is refused, so no file is loaded and each one has to be found by the address in
  // its title. The addresses differ by day, which tells apart two files of the same name.
  const refusal = { success: false, status: 403, code: 'FOREIGN_ADDRESS', error: 'Elsewhere' };
  vi.stubGlobal('desktopApi', { fetchMedia: async () => refusal });
  const questions = { photo: { label: 'Your photo', type: 'file' } };
  const both = [3, 2].map((day) =>
    toResponseDetail({
      id: `r${day}`,
      user_id: 'u',
      submitted_at: `2026-01-0${day}T08:00:00Z`,
      answers: { photo: [{ url: `https://files.example/${day}.jpg`, filename: 'front.jpg' }] },
      metadata: { schema: { hash: 'v', questions } },
    }),
  );
  render(<ResponseList responses={both} survey={survey} linkedId="r3" />, withCache());
  // The refusal arrives asynchronously, hence findByTitle, which waits.
  for (const day of [2, 3]) await screen.findByTitle(`https://files.example/${day}.jpg`);
});

it('says for ever what an answer meant, whatever labels and scales the questions have today', async () => {
  Element.prototype.scrollIntoView = vi.fn();
  // Builds one state of the form. The first stamp is when that state was saved, the second when it
  // was replaced, and the current form passes only the first.
  const version = (
    [updated_at = '', deleted_at = '']: string[],
    rateMax: number,
    ...labels: string[]
  ) => {
    // Values go by position, so option_1 is "Good" in the past forms and "Terrible" in the current
    // one. The stored value alone does not tell what was meant.
    const choices = labels.map((text, index) => ({ value: `option_${index + 1}`, text }));
    const mood = { type: 'radio', name: 'mood', choices };
    const energy = { type: 'rating', name: 'energy', rateMax };
    const configuration = { pages: [{ elements: [mood, energy] }] };
    return toSurveyDetail({ id: updated_at, updated_at, deleted_at, configuration });
  };
  const answered = (day: string, mood: string, energy = 4, label = 'Mood') =>
    toResponseDetail({
      id: day,
      user_id: 'u',
      submitted_at: `${day}T08:00:00Z`,
      answers: { mood, energy },
      metadata: {
        schema: {
          hash: label,
          questions: { mood: { label, type: 'radio' }, energy: { type: 'rating' } },
        },
      },
    });
  // By date, 5 January falls into the older past and 16 February into the newer one, both with a
  // scale of 5. 16 March falls under the current form with its scale of 10. 23 March does too, but
  // option_3 exists only in the past forms, so its "Mixed" must come from there.
  const all = [
    answered('2026-03-23', 'option_3'),
    answered('2026-03-16', 'option_1', 8, 'Your week'),
    answered('2026-02-16', 'option_2'),
    answered('2026-01-05', 'option_1'),
  ];
  // Hides the survey declared at the top of the file for the rest of this test.
  const survey = version(['2026-03-02T12:00:00Z'], 10, 'Terrible', 'Fine');
  // It was switched off in February, and changed in March: each past has the stamp of the edit before.
  const pasts = [
    ['2026-02-02T12:00:00Z', '2026-03-02T12:00:00Z'],
    ['2026-01-02T12:00:00Z', '2026-02-02T12:00:00Z'],
  ].map((term) => version(term, 5, 'Good', 'Bad', 'Mixed'));
  // Starts with an empty element so that shown can rerender within the same cache wrapper. From
  // its second call on the list stays mounted, which also checks that a changed linkedId is
  // followed again.
  const { rerender } = render(<div />, withCache());
  // Returns the text of the panel right after the expanded button. textContent joins neighbouring
  // elements without a gap, so 4/5 followed by 8/10 reads as 4/58/10.
  const shown = (linkedId: string) => {
    rerender(<ResponseList {...{ responses: all, survey, pasts, linkedId }} />);
    return document.querySelector('[aria-expanded=true] + div')?.textContent;
  };
  expect(shown('2026-01-05')).toMatch(/Good.*4\/5/);
  expect(shown('2026-02-16')).toMatch(/Good.*Bad/);
  // Another question, on another scale: neither a rise nor a fall.
  expect(shown('2026-03-16')).toMatch(/Your week.*Vorher · Mood.*Bad.*Terrible.*4\/58\/10$/);
  // From a phone that still had the version before.
  expect(shown('2026-03-23')).toMatch(/Mixed/);
});
