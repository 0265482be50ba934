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
  return { today: life.today, screens, answers };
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

/**
 * Nothing is asked of a client without a contract, or on a skipped day, though plans go on. What is
 * prepared for a client is in force and asks for nothing.
 */
const dueOnFreeDays = (answers: Answers, life: ClientLife, question: Question) =>
  faultyDays(answers, (own, day) => {
    if (!Object.values(own).some(Boolean) || question === 'phases under way') return false;
    const isDemand = !question.endsWith('in force');
    if (!life.isUnderContract(day) && (isDemand || !life.prepared)) return 'there is no contract';
    return isDemand && life.excused.has(day) && 'the day was skipped';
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

/** The days before `until` of which a screen no longer says what it said. */
export const rewrittenDays = (before: Look, now: Look, until: string): Faults =>
  [...before.answers].map(([question, answers]) => [
    question,
    faultyDays(answers, (own, day) => {
      const later = now.answers.get(question)?.get(day);
      const isChanged = Object.keys(own).some(
        (who) => later && who in later && later[who] !== own[who],
      );
      return day < until && later && isChanged && `now ${text(later)}; before`;
    }),
  ]);
