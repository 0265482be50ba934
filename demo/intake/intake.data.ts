import type { DataContext } from '../data/demo-data';
import { START } from '../data/surveys.data';
import { intakeState } from './intake-state';

const SURVEY = 'Startfragebogen';

const LINKS = [
  { label: 'Plakat im Studio' },
  { label: 'Firmenlauf', access_code: 'ELBE24', max_submissions: 50 },
];

/** Name, days ago, status and goal. The oldest open one is about to be purged. */
const PROSPECTS = [
  ['Marlene Voss', 1, 'new', 'Im Frühjahr zehn Kilometer am Stück laufen'],
  ['Henrik Sauer', 3, 'new', 'Nach der Knie-OP wieder Kraft aufbauen'],
  ['Ilka Brandes', 82, 'new', 'Weniger Rückenschmerzen im Büro'],
  ['Tom Probe', 12, 'rejected', 'Nur ein Test'],
] as const;

/** Two links to the start questionnaire, and submissions in every status. */
export function fill({ seed, documents, people }: DataContext): void {
  const { companyId, trainers, clients } = people;
  const { links, submissions } = intakeState(documents);
  const survey_id = seed.id('survey-template', SURVEY);
  documents.merge('intake', companyId, {
    privacy_url: 'https://coaching.example/datenschutz',
    imprint_url: 'https://coaching.example/impressum',
    reply_note: 'Danke! Wir melden uns innerhalb von zwei Werktagen.',
    default_country: 'DE',
  });
  for (const [index, link] of LINKS.entries()) {
    const assign_trainer_ids = trainers.slice(index, 1).map(({ id }) => id);
    const defaults = {
      is_active: true,
      expires_at: null,
      max_submissions: null,
      assign_trainer_ids,
    };
    links.put(companyId, { id: seed.id('intake-link', index), survey_id, ...defaults, ...link });
  }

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
      answers: { goal, injury: false, fitness: 3 },
      consent: { privacy: consent, health: consent },
    };
  };
  for (const [name, daysAgo, status, goal] of PROSPECTS) {
    submissions.put(companyId, { ...submission(name, daysAgo, goal), status });
  }
  for (const { id: client_id, name, contractId: contract_id, trainerId, since } of clients.slice(
    0,
    1,
  )) {
    const adopted = { client_id, contract_id, at: seed.instant(since), by: trainerId };
    const sent = submission(name, 1 - since, 'Den ersten Klimmzug schaffen');
    submissions.put(companyId, { ...sent, status: 'adopted', adopted });
  }
}
