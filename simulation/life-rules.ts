/** What holds for every client, whatever the trainer has done so far. */

import { sum } from '@shared/core/numbers';
import type { ClientLife } from './client-life';
import { lookAtScreens, QUESTIONS, type Question, type Screens, TOTALS } from './client-screens';

/** What each screen answers, by day. */
type Answers = ReadonlyMap<string, Readonly<Record<string, unknown>>>;

/** The screens at one moment. */
export interface Look {
  readonly today: string;
  readonly screens: Screens;
  readonly answers: ReadonlyMap<Question, Answers>;
  readonly daysUnderContract: ReadonlySet<string>;
}

function answersTo(question: Question, screens: Screens): Answers {
  const askers = Object.entries(QUESTIONS[question]);
  return new Map(
    screens.days.map((day) => {
      const answers = askers.map(([who, ask]) => [who, ask(screens, day)] as const);
      return [day, Object.fromEntries(answers.filter(([, answer]) => answer !== undefined))];
    }),
  );
}

export async function look(
  life: ClientLife,
  questions = Object.keys(QUESTIONS) as Question[],
): Promise<Look> {
  const screens = await lookAtScreens(life);
  const answers = new Map(questions.map((each) => [each, answersTo(each, screens)]));
  const daysUnderContract = new Set(screens.days.filter((day) => life.isUnderContract(day)));
  return { today: life.today, screens, answers, daysUnderContract };
}

const text = (answers: Readonly<Record<string, unknown>>) =>
  Object.entries(answers)
    .map(([who, answer]) => `${who} ${answer}`)
    .join(', ');

const faultyDays = (
  answers: Answers,
  fault: (own: Readonly<Record<string, unknown>>, day: string) => string | false | undefined,
): string[] =>
  [...answers].flatMap(([day, own]) => {
    const found = fault(own, day);
    return found ? [`${day}: ${found} (${text(own)})`] : [];
  });

const disagreements = (answers: Answers) =>
  faultyDays(answers, (own) => new Set(Object.values(own)).size > 1 && 'the screens disagree');

/** Nobody is judged without a contract, or by a skipped day, though plans and their targets go on. */
const dueOnFreeDays = (answers: Answers, life: ClientLife, question: Question) =>
  faultyDays(answers, (own, day) => {
    const isState = question.endsWith('in force') || question === 'phases under way';
    if (isState || !Object.values(own).some(Boolean)) return false;
    if (question !== 'target in kcal' && !life.isUnderContract(day)) return 'there is no contract';
    return life.excused.has(day) && 'the day was skipped';
  });

const wrongTotals = (answers: Answers, question: Question, screens: Screens) =>
  (TOTALS[question]?.(screens) ?? []).flatMap(({ name, days, value }) => {
    const [byDay] = [sum(days.map((day) => Number(Object.values(answers.get(day) ?? {})[0] ?? 0)))];
    return byDay === value ? [] : [`${name} counts ${value}, its days ${byDay}`];
  });

type Faults = readonly (readonly [Question, readonly string[]])[];

/** What is wrong at this moment, whatever was before. */
export const faultsNow = (life: ClientLife, { answers, screens }: Look): Faults =>
  [...answers].map(([question, own]) => [
    question,
    [
      ...disagreements(own),
      ...dueOnFreeDays(own, life, question),
      ...wrongTotals(own, question, screens),
    ],
  ]);

/**
 * The days before `until` of which a screen no longer says what it said. Those since the end of a
 * contract that is opened again are judged from then on.
 */
export function rewrittenDays(before: Look, now: Look, until: string): Faults {
  return [...before.answers].map(([question, answers]) => [
    question,
    faultyDays(answers, (own, day) => {
      if (before.daysUnderContract.has(day) !== now.daysUnderContract.has(day)) return false;
      const later = now.answers.get(question)?.get(day);
      const isChanged = Object.keys(own).some(
        (who) => later && who in later && later[who] !== own[who],
      );
      return day < until && later && isChanged && `now ${text(later)}; before`;
    }),
  ]);
}
