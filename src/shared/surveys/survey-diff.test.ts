/*
 * Pins down how two submissions of one form are compared, using tiny forms whose questions are
 * given as a map from name to type. The first cases cover which stored values count as the same
 * answer, then formatted text, differing form versions and choice labels. The last one checks the
 * word segments by themselves. The current submission is passed first and the previous one second,
 * whichever was built first.
 */
import { expect, it } from 'vitest';
import { answerComparisonValue, changedCountBetween, diffSurveyResponses } from './survey-diff';
import { currentSegments, diffWords, previousSegments } from './word-diff';

/**
 * The version hash is the serialised `types`, so two responses share a version when they list the
 * same types in the same order. With `types` null the metadata is null too, which stands for a
 * submission without a record of its form.
 */
function response(
  day: number | null,
  answers: Record<string, unknown>,
  types: Record<string, string> | null,
) {
  const questions = Object.fromEntries(
    Object.entries(types ?? {}).map(([name, type]) => [name, { type }]),
  );
  return {
    id: `r${day}`,
    submittedAt: day === null ? null : `2026-03-0${day}T23:30:00Z`,
    answers,
    metadata: types && JSON.stringify({ schema: { hash: JSON.stringify(types), questions } }),
  };
}

// The last two columns are the changed and the compared count. A row with 0 compared has no answer
// on either side, while a switch going from null to false counts as a change, since false is an
// answer.
it.each<[string, unknown, unknown, number, number]>([
  ['number', 80, '80.0', 0, 1],
  ['number', '80.5', '80,5', 0, 1],
  ['number', undefined, 0, 1, 1],
  ['switch', null, false, 1, 1],
  ['text', 'fine', ' fine\n', 0, 1],
  ['text', '', undefined, 0, 0],
  ['richtext', '**Left** is stiff\n\n- hip', 'Left is *stiff*\n\n- hip', 0, 1],
  ['richtext', '3. May', '4. May', 1, 1],
  ['richtext', '7.', '-', 1, 1],
  ['checkbox', ['a', 'b'], ['b', 'a'], 0, 1],
  ['checkbox', 'a', ['a', 'b'], 1, 1],
])('counts a %s going from %j to %j', (type, before, now, changed, compared) => {
  const pair = [
    response(2, { q: now }, { q: type }),
    response(1, { q: before }, { q: type }),
  ] as const;
  // Both entry points must agree, or a list would show another count than the opened comparison.
  expect(changedCountBetween(...pair)).toEqual({ changed, compared });
  expect(diffSurveyResponses(...pair)).toMatchObject({
    changedCount: changed,
    comparedCount: compared,
  });
});

it('tells of formatted answers what was said, without its marks', () => {
  // The array index gives the day, so `before` is from day 1 and `now` from day 2.
  const [before, now] = ['Hip:\n\n- **very** stiff\n- sore', 'Better'].map((q, day) =>
    response(day + 1, { q }, { q: 'richtext' }),
  );
  expect(now && diffSurveyResponses(now, before ?? null).changed).toMatchObject([
    { previousText: 'Hip:\n\n- very stiff\n- sore', currentText: 'Better' },
  ]);
});

it('compares only what two versions of a form share, and claims no count for the list', () => {
  const before = response(1, { kg: 80, mood: 'a' }, { kg: 'number', mood: 'text', old: 'text' });
  const now = response(8, { kg: 78, mood: 3 }, { kg: 'number', mood: 'rating', fresh: 'text' });
  const diff = diffSurveyResponses(now, before);
  expect(diff).toMatchObject({ availability: 'partial', comparedCount: 1, daysBetween: 7 });
  // Questions of the current version come first, in its order, then the removed ones.
  expect(diff.incomparable.map(({ name, reason }) => `${name} ${reason}`)).toEqual([
    'mood type_changed',
    'fresh added',
    'old removed',
  ]);
  // Only `kg` kept its type, and 78 - 80 gives -2.
  expect(diff.changed.map(answerComparisonValue)).toMatchObject([{ delta: -2 }]);
  expect(changedCountBetween(now, before)).toBeNull();
  expect(diffSurveyResponses(now, response(null, {}, null))).toMatchObject({
    availability: 'unavailable',
    daysBetween: null,
  });
});

it("gives today's labels only to answers given since the last edit", () => {
  const choiceLabels = new Map([['q', new Map(Object.entries({ a: 'Good', b: 'Bad' }))]]);
  // The edit falls between the two: the answer of 1 March keeps its stored value `a`, that of 3
  // March gets the label `Bad`.
  const { changed } = diffSurveyResponses(
    response(3, { q: 'b' }, { q: 'radio' }),
    response(1, { q: 'a' }, { q: 'radio' }),
    { choiceLabels, surveyUpdatedAt: '2026-03-02T00:00:00Z' },
  );
  expect(changed[0]?.choices).toEqual({ removed: ['a'], added: ['Bad'] });
});

/**
 * Two such texts share no word, so they need 2400 edits, far over the limit of 700 for words. That
 * forces the fallback to sentences, where `Same.` is still found in both.
 */
const long = (word: string) => Array.from({ length: 1200 }, (_, n) => `${word}${n}`).join(' ');

it.each([
  ['slept  well\nall week', 'slept badly\n\nall week'],
  ['', 'new'],
  [`Same. ${long('a')}`, `Same. ${long('b')}`],
])('gives back both texts exactly from one list of segments (%#)', (before, now) => {
  const segments = diffWords(before, now);
  const sides = [previousSegments(segments), currentSegments(segments)];
  expect(sides.map((side) => side.map(({ text }) => text).join(''))).toEqual([before, now]);
});
