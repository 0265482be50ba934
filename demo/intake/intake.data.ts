/*
 * Fills a demo company with intake settings, links and submissions. Link ids come from positions
 * in linksOf, so the submissions can point at links by index. The submission helper builds a
 * complete record, and the loops after it override single fields to produce open, rejected,
 * repeated, matching and adopted cases.
 */
import type { DataContext } from '../data/demo-data';
import type { Seed } from '../data/seed';
import { START } from '../data/surveys.data';
import { intakeState } from './intake-state';

/**
 * Used both to derive the template's seeded id and as the survey_name copied into submissions.
 */
const SURVEY = 'Startfragebogen';

/** One in every state. The last belongs to a template that was unpublished since. */
const linksOf = (seed: Seed) => [
  { label: 'Plakat im Studio' },
  {
    label: 'Firmenlauf',
    access_code: 'ELBE24',
    max_submissions: 50,
    expires_at: new Date(seed.time(60)).toISOString(),
  },
  { label: 'Sommeraktion', expires_at: seed.instant(-30) },
  { label: 'Flyer', is_active: false },
  { label: 'Probetraining', max_submissions: 1 },
  { label: 'Newsletter', survey_id: seed.id('survey-template', 'Zufriedenheit nach drei Monaten') },
];
/**
 * Position of the link with max_submissions 1 in linksOf, counted from 0. It must move along when
 * that list is reordered, or the limit is no longer reached.
 */
const EXHAUSTED_LINK = 4;

/** Name, days ago, status and goal. The oldest open one is about to be purged. */
const PROSPECTS = [
  ['Marlene Voss', 1, 'new', 'Im Frühjahr zehn Kilometer am Stück laufen'],
  ['Henrik Sauer', 3, 'new', 'Nach der Knie-OP wieder Kraft aufbauen'],
  ['Ilka Brandes', 82, 'new', 'Weniger Rückenschmerzen im Büro'],
  ['Tom Probe', 12, 'rejected', 'Nur ein Test'],
] as const;

/** Links to the start questionnaire, and submissions in every status. */
export function fill({ seed, documents, people }: DataContext): void {
  const { companyId, trainers, clients } = people;
  const { links, submissions } = intakeState(documents);
  const survey_id = seed.id('survey-template', SURVEY);
  // A privacy_url has to be present before staff can publish a link through the routes.
  documents.merge('intake', companyId, {
    privacy_url: 'https://coaching.example/datenschutz',
    imprint_url: 'https://coaching.example/impressum',
    reply_note: 'Danke! Wir melden uns innerhalb von zwei Werktagen.',
    default_country: 'DE',
  });
  for (const [index, link] of linksOf(seed).entries()) {
    // slice(0, 1) gives the first trainer, slice(1, 1) and later ones give nothing, so only the
    // first link assigns somebody.
    const assign_trainer_ids = trainers.slice(index, 1).map(({ id }) => id);
    // The link's own fields are spread last and beat these defaults, which is how one gets another
    // survey_id and another is_active false.
    links.put(companyId, {
      id: seed.id('intake-link', index),
      survey_id,
      is_active: true,
      expires_at: null,
      max_submissions: null,
      assign_trainer_ids,
      ...link,
    });
  }

  // Odd days go to the first link and even days to the second, so 3 gives link 0 and 82 gives link
  // 1. Below 10 days there is a phone number, otherwise null, which covers both cases.
  const submission = (name: string, daysAgo: number, goal: string) => {
    const [first_name = '', last_name = ''] = name.split(' ');
    const created_at = seed.instant(-daysAgo, 18, 20);
    const consent = { version: '2', accepted_at: created_at };
    return {
      id: seed.id('intake-submission', name),
      link_id: seed.id('intake-link', daysAgo % 2 === 1 ? 0 : 1),
      survey_id,
      survey_name: SURVEY,
      first_name,
      last_name,
      email: `${first_name}.${last_name}@post.example`.toLowerCase(),
      phone: daysAgo < 10 ? `+49 151 555 01${daysAgo}0` : null,
      lang: 'de',
      created_at,
      duration_ms: 150_000 + daysAgo * 1000,
      adopted: null,
      configuration_snapshot: START,
      answers: { goal, injury: false, fitness: 3, height: 172, weight: 68.5 },
      consent: { privacy: consent, health: consent },
    };
  };
  for (const [name, daysAgo, status, goal] of PROSPECTS) {
    submissions.put(companyId, { ...submission(name, daysAgo, goal), status });
  }
  // Same name and therefore same email as an earlier prospect, so same_email_count becomes 2. The
  // id is normally derived from the name and needs its own seed here, or this record would have
  // the same id as the first.
  submissions.put(companyId, {
    ...submission('Henrik Sauer', 4, 'Das Knie wieder belasten können'),
    id: seed.id('intake-submission', 'sent twice'),
    link_id: seed.id('intake-link', EXHAUSTED_LINK),
    status: 'new',
  });
  // The second client, if there is one. Their real email replaces the generated one, so the
  // summary can match the submission to a profile.
  for (const { name, email } of clients.slice(1, 2)) {
    submissions.put(companyId, {
      ...submission(name, 6, 'Wieder regelmäßig trainieren'),
      email,
      status: 'new',
    });
  }
  for (const { id: client_id, name, contractId: contract_id, trainerId, since } of clients.slice(
    0,
    1,
  )) {
    const adopted = { client_id, contract_id, at: seed.instant(since), by: trainerId };
    // Sent one day before adoption: with since at -30, daysAgo is 31 and the submission lies at
    // day -31.
    const sent = submission(name, 1 - since, 'Den ersten Klimmzug schaffen');
    // Answers are emptied, as the adopt route does.
    submissions.put(companyId, { ...sent, status: 'adopted', adopted, answers: {} });
  }
}
