/*
 * Adds three questionnaire templates and, for the active ones among the first twelve clients, a
 * weekly check-in with its history. `addWeekly` walks back from the last Sunday and writes for
 * each week either a pending completion or a response, a weight entry and a finished completion,
 * linked by computed ids. All random values of a client come from one dice, so a new or moved draw
 * shifts the ones after it.
 */
import type { FormSchema } from '@shared/surveys/form-schema';
import { snapshotOf } from '../intake/form-snapshot';
import type { Client, DataContext } from './demo-data';
import { between, type Dice, pick } from './seed';

/**
 * Serves both as the choices of the form and as the pool for random answers, so an answer is
 * always one of the choices.
 */
const MOODS = [
  { value: 'great', text: 'Sehr gut' },
  { value: 'good', text: 'Gut' },
  { value: 'mixed', text: 'Durchwachsen' },
];

/**
 * Ties a question to a metric. For `body_weight`, `addWeekly` writes the matching metric entry
 * itself, under the same key.
 */
const tracked = (metricKey: string) => ({
  metadata: { progressTracking: { enabled: true, metricKey, autoSave: true } },
});

/**
 * The wish has to stay the last element, because `OLDER_WEEKLY` is made by cutting off the last
 * one. The question names are the keys that `answersOf` returns.
 */
const WEEKLY: FormSchema = {
  version: '1.0.0',
  id: 'weekly-check-in',
  title: 'Wochenrückblick',
  description: 'Dauert zwei Minuten.',
  pages: [
    {
      id: 'page-1',
      title: 'Deine Woche',
      elements: [
        {
          id: 'q1',
          type: 'radio',
          name: 'mood',
          title: 'Wie war deine Woche?',
          required: true,
          choices: MOODS,
        },
        {
          id: 'q2',
          type: 'slider',
          name: 'sleep',
          title: 'Wie gut hast du geschlafen?',
          min: 1,
          max: 10,
          step: 1,
        },
        {
          id: 'q3',
          type: 'number',
          name: 'weight',
          title: 'Gewicht in kg',
          ...tracked('body_weight'),
        },
        {
          id: 'q4',
          type: 'textarea',
          name: 'wish',
          title: 'Was wünschst du dir für nächste Woche?',
        },
      ],
    },
  ],
  settings: { autosave: true },
};

export const START: FormSchema = {
  version: '1.0.0',
  id: 'start',
  title: 'Dein Start bei uns',
  pages: [
    {
      id: 'page-1',
      elements: [
        {
          id: 'q1',
          type: 'text',
          name: 'goal',
          title: 'Was möchtest du erreichen?',
          required: true,
        },
        { id: 'q2', type: 'switch', name: 'injury', title: 'Hast du Verletzungen?' },
        {
          id: 'q3',
          type: 'textarea',
          name: 'injury_details',
          title: 'Welche?',
          visibleIf: '{injury} = true',
        },
        {
          id: 'q4',
          type: 'rating',
          name: 'fitness',
          title: 'Wie fit fühlst du dich?',
          rateMin: 1,
          rateMax: 5,
        },
        { id: 'q5', type: 'number', name: 'height', title: 'Größe in cm', ...tracked('height_cm') },
        {
          id: 'q6',
          type: 'number',
          name: 'weight',
          title: 'Gewicht in kg',
          ...tracked('body_weight'),
        },
      ],
    },
  ],
  settings: { autosave: true },
};

/**
 * Name, survey type, form, and whether it is active. Ids are built from the name, so names must
 * differ. The third form is a shallow copy that shares its pages with `WEEKLY`.
 */
const TEMPLATES = [
  ['Wochenrückblick', 'progress', WEEKLY, true],
  ['Startfragebogen', 'onboarding', START, true],
  ['Zufriedenheit nach drei Monaten', 'satisfaction', { ...WEEKLY, id: 'satisfaction' }, false],
] as const;

const WISHES = [
  'Ich hätte gern mehr Zeit für Mobilität am Montag.',
  'Ich hätte gern ein kürzeres Training am Freitag.',
  'Ich hätte gern mehr Zeit für Technik am Freitag.',
  '',
];

/** Until this many weeks ago, the check-in didn't ask for a wish yet. */
const OLDER_FORM_WEEKS = 7;
/** That week's response came from an app that recorded no version. */
const UNVERSIONED_WEEK = 10;
/**
 * `slice(0, -1)` leaves mood, sleep and weight on the only page. It copies the list, so `WEEKLY`
 * keeps its wish.
 */
const OLDER_WEEKLY: FormSchema = {
  ...WEEKLY,
  pages: WEEKLY.pages.map((page) => ({ ...page, elements: page.elements.slice(0, -1) })),
};

/** Questionnaires of the company, the clients' own weekly one, and their answers. */
export function fill(context: DataContext): void {
  const { seed, add, people } = context;
  for (const [name, survey_type, configuration, is_active] of TEMPLATES) {
    const id = seed.id('survey-template', name);
    add(
      'surveys',
      {
        id,
        created_by: people.owner.id,
        name,
        description: null,
        survey_type,
        configuration,
        is_active,
      },
      seed.instant(-180),
    );
  }
  // Inactive clients are skipped inside the loop and still use up an index. The dice and the open
  // newest week of the others therefore don't change when someone becomes inactive.
  for (const [index, client] of people.clients.slice(0, 12).entries()) {
    if (client.active) addWeekly(context, client, index);
  }
}

function addWeekly({ seed, add }: DataContext, client: Client, index: number): void {
  const survey_id = seed.id('survey', client.id);
  // So that no more Sundays are due than the loop below fills.
  const first = Math.max(client.since, -83);
  add(
    'surveys',
    {
      id: survey_id,
      client_contract_id: client.contractId,
      rrule_string: 'FREQ=WEEKLY;BYDAY=SU',
      scheduled_times: ['18:00'],
      name: 'Wochenrückblick',
      survey_type: 'progress',
      configuration: WEEKLY,
      is_active: true,
      created_by: client.trainerId,
      start_date: seed.day(first),
    },
    seed.instant(first),
  );

  // For clients with an odd index, `||` stops before the roll in week 0, so their first draw
  // happens a week further back.
  const dice = seed.dice('survey', index);
  // On a Sunday the week before: today's check-in is due in the evening.
  const lastSunday = -(new Date(seed.time(0)).getUTCDay() || 7);
  // Week 0 is the newest Sunday before today. On a Wednesday `getUTCDay` gives 3, so `lastSunday`
  // is -3 and week 2 is day -17.
  for (let week = 0; week < 12; week += 1) {
    // The newest one is still open for every other client, and some weeks were skipped.
    const isUnanswered = (week === 0 && index % 2 === 1) || dice() < 0.15;
    const day = lastSunday - week * 7;
    // Days only get smaller, so the first one before the start ends the loop. When today is a
    // Sunday, week 11 would be day -7 - 77 = -84, which is before -83, and eleven weeks are
    // filled.
    if (day < first) break;
    const id = seed.id('survey-completion', client.id, week);
    const about = { survey_id, user_id: client.id };
    const slot = { scheduled_date: seed.day(day), scheduled_time: '18:00' };
    // An open week gets no response and no weight entry.
    if (isUnanswered) {
      add('survey_completions', { id, ...about, ...slot, status: 'PENDING' }, seed.instant(day));
      continue;
    }
    const submitted_at = seed.instant(day, between(dice, 16, 20), between(dice, 0, 59));
    const response_id = seed.id('survey-response', client.id, week);
    // The weight goes up with the distance from today, so over time the client loses 0.3 kg a
    // week: from 80 kg now, week 10 shows 83 kg. The wish is drawn for old weeks as well and then
    // left out, which keeps the number of draws the same.
    const { wish, ...always } = answersOf(dice, client.weightKg + week * 0.3);
    const isOlder = week >= OLDER_FORM_WEEKS;
    const answers = isOlder ? always : { ...always, wish };
    const response = {
      ...about,
      submitted_at,
      duration_ms: between(dice, 60, 240) * 1000,
      answers,
    };
    // Older answers are stored with the older form, so that no question about a wish appears
    // without an answer. Weeks 0 to 6 use the current form.
    const metadata =
      week === UNVERSIONED_WEEK ? null : { schema: snapshotOf(isOlder ? OLDER_WEEKLY : WEEKLY) };
    add('survey_responses', { id: response_id, ...response, metadata }, submitted_at);
    // Reads the weight from the answers, so entry and response can't differ, and `source_id` leads
    // back to the response.
    add(
      'metric_entries',
      {
        id: seed.id('survey-entry', client.id, week),
        user_id: client.id,
        value_number: answers.weight,
        metric_id: seed.id('metric', 'Body weight'),
        metric_key: 'body_weight',
        unit: 'kg',
        source_type: 'survey',
        source_id: response_id,
        measured_at: submitted_at,
      },
      submitted_at,
    );
    // Uses the same id as the pending row would, so a week has one completion, either open or
    // done.
    add(
      'survey_completions',
      { id, ...slot, ...about, response_id, status: 'COMPLETED', completed_at: submitted_at },
      submitted_at,
    );
  }
}

/**
 * The order of the properties is the order of the draws. Rounding to one decimal also removes
 * floating-point residue such as 3 * 0.3 = 0.8999999999999999.
 */
const answersOf = (dice: Dice, weight: number) => ({
  mood: pick(dice, MOODS).value,
  sleep: between(dice, 4, 9),
  weight: Math.round(weight * 10) / 10,
  wish: pick(dice, WISHES),
});
