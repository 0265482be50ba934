/*
 * Checks which slots a schedule yields and how answers are matched to them, over four days in
 * Denver. Each case changes a daily, untimed questionnaire, so 4 expected answers is the baseline.
 */
import { expect, it } from 'vitest';
import { type ScheduledSurvey, surveyCompletionRate } from './schedule';

const daily = { id: 's', name: 'Check-in', rrule_string: 'FREQ=DAILY', start_date: '2026-10-01' };
const twice = { scheduled_times: ['08:00', '20:00:00'] };

/**
 * Takes days 1 to 9 only, since the zero before the day is fixed.
 */
const answer = (day: number, time: string | null = null, status = 'completed') => ({
  survey_id: 's',
  status,
  scheduled_date: `2026-10-0${day}T00:00:00Z`,
  scheduled_time: time,
  completed_at: `2026-10-0${day}T09:00:00.000Z`,
});

const rate = (
  survey: Partial<ScheduledSurvey>,
  answers: ReturnType<typeof answer>[] = [],
  skipDays: string[] = [],
) =>
  surveyCompletionRate(
    { ...daily, ...survey },
    answers,
    new Set(skipDays),
    '2026-10-01',
    '2026-10-04',
    'America/Denver',
  );

// BYHOUR in the rule overrides the scheduled times, hence 4 and not 8. The plain specific date
// repeats an untimed slot of the rule and is dropped, while the one at 8:00 adds a fifth. The
// creation instant is still October 3 in Denver, which leaves two days.
it.each([
  [twice, 8],
  [{ ...twice, rrule_string: 'rrule:freq=daily;byhour=7' }, 4],
  [{ rrule_string: 'FREQ=HOURLY', specific_dates: ['2026-10-02', '2026-11-02'] }, 1],
  [{ specific_dates: ['2026-10-02', { date: '2026-10-02', time: '8:00' }] }, 5],
  [{ start_date: null, created_at: '2026-10-04T02:00:00Z' }, 2],
  [{ rrule_string: 'FREQ=DAILY;FREQ=WEEKLY' }, undefined],
  [{ start_date: '2026-10-05' }, undefined],
])('%j expects %s answers', (survey, expected) => expect(rate(survey)?.expected).toBe(expected));

it.each([
  ['an answer for another time misses a timed slot', twice, [answer(1, '12:00')], 0, 0],
  ['an untimed answer meets one timed slot', twice, [answer(1)], 1, 0],
  ['an untimed slot takes any answer of its day', {}, [answer(1, '12:00')], 1, 0],
  ['a completed answer wins over a skipped one', {}, [answer(1, null, 'SKIPPED'), answer(1)], 1, 0],
  ['a skip is counted apart', {}, [answer(1, null, 'SKIPPED'), answer(2, null, 'PENDING')], 0, 1],
])('%s', (_, survey, answers, actual, skipped) =>
  expect(rate(survey, answers)).toMatchObject({ actual, skipped }),
);

// The streak runs over calendar days: October 4 and 3 count, and the skip day, which has no slot,
// ends it at 2 despite the answer on the 1st.
it('leaves skip days out, and counts the streak back from the latest answer', () => {
  expect(rate({}, [answer(3), answer(1), answer(2), answer(4)], ['2026-10-02'])).toMatchObject({
    expected: 3,
    rate: 100,
    streakDays: 2,
    lastCompletedDate: '2026-10-04T09:00:00.000Z',
  });
});

// 365 days of 2025 and 277 of 2026 make 642, so a cap on occurrences below that would lose the
// latest slot and its answer.
it('counts the newest answers of a long period, too', () => {
  const [start, end] = ['2025-01-01', '2026-10-04'];
  const course = { ...daily, start_date: start };
  expect(surveyCompletionRate(course, [answer(4)], new Set(), start, end, 'UTC')).toMatchObject({
    expected: 642,
    actual: 1,
  });
});
