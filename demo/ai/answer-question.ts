/*
 * Answers a question about a client from a single tool call, without understanding more of it than
 * a few keywords. The first topic whose pattern matches decides which domain is read. The
 * generator hands out that call, is resumed with the data, and returns a Markdown list of names
 * below the total.
 */
import type { AiDomain } from '@shared/ai/domain-sources';
import { asRecord, isText, type UnknownRecord } from '@shared/core/guards';
import type { Say, Script } from './script';

const SHOWN = 8;

type Topic = readonly [words: RegExp, domain: AiDomain, english: string, german: string];

const GOALS: Topic = [/goal|ziel/i, 'goals', 'Goals', 'Ziele'];
/**
 * Order matters, as the first match wins: a question about a training goal reads goals.
 */
const TOPICS: readonly Topic[] = [
  GOALS,
  [/nutrition|meal|ernährung/i, 'nutrition_plans', 'Nutrition plans', 'Ernährungspläne'],
  [/workout|training/i, 'workout_plans', 'Workout plans', 'Trainingspläne'],
  [/supplement/i, 'supplements', 'Supplements', 'Supplemente'],
  [/habit|gewohnheit/i, 'habits', 'Habits', 'Gewohnheiten'],
  [/note|notiz/i, 'notes', 'Notes', 'Notizen'],
];

export const itemsOf = (page: UnknownRecord | undefined): UnknownRecord[] =>
  Array.isArray(page?.items) ? page.items.map(asRecord) : [];

/** Reads the one domain that the question is about, and reports what it holds. */
export function* answerQuestion(question: string, say: Say): Script {
  const [, domain, english, german] = TOPICS.find(([words]) => words.test(question)) ?? GOALS;
  const [page] = yield [['qv_read_client_data', { domain }]];
  // Takes the first of four fields that holds text and puts it on one line, since a line break
  // would end the list item. Records with none of them drop out.
  const names = itemsOf(page).flatMap(({ fields }) => {
    const { name, title, display_name, content } = asRecord(fields);
    return [name, title, display_name, content].find(isText)?.replace(/\s+/g, ' ') ?? [];
  });
  // The total comes from the coverage, because the names below are stripped of duplicates and cut
  // to SHOWN.
  const count = asRecord(page?.coverage).total_count;
  return [
    `### ${say(english, german)}`,
    say(`Records found: **${count}**`, `Gefundene Datensätze: **${count}**`),
    [...new Set(names)]
      .slice(0, SHOWN)
      .map((name) => `- ${name}`)
      .join('\n'),
  ].join('\n\n');
}
