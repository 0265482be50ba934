/*
 * Turns one intake submission into client records. adopt first settles the contract, because its
 * company_id and client_id feed the later writes; then it updates the profile and files the
 * answers as survey, response and completion. Answers tied to a metric become metric entries that
 * point back to the response, and an invitation and a first message follow on request. The
 * submission itself stays untouched here: the adopt route marks it as adopted once adopt has
 * returned.
 */
import { randomInt, randomUUID } from 'node:crypto';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { metricKeysFor, parseFormSchema } from '@shared/surveys/form-schema';
import { Conversations } from '../chat/conversations';
import { Messages } from '../chat/messages';
import {
  assignTrainers,
  createClientProfile,
  obstacleFor,
  profileWithEmail,
} from '../clients/new-client';
import type { Entry } from '../company/collection';
import { Refusal } from '../http/refusal';
import { nonEmptyText, text, textList } from '../http/request';
import type { Caller } from '../people/caller';
import type { ServerParts } from '../route-family';
import type { Database } from '../tables/database';
import type { Row } from '../tables/stored-table';
import { snapshotOf } from './form-snapshot';

/**
 * Counted in calendar days from the clock's today, ending at midnight UTC: a token written on the
 * 1st expires as the 15th begins.
 */
const INVITATION_DAYS = 14;

/**
 * The submissions routes throw this too, so one error code covers several cases and only the
 * reason tells them apart.
 */
export const adoptionConflict = (reason: string) =>
  new Refusal(409, 'INTAKE_ADOPT_CONFLICT', 'The submission cannot be adopted', { reason });

function contractFor(
  { database, reach }: ServerParts,
  caller: Caller,
  submission: Entry,
  body: UnknownRecord,
): Row {
  // Any mode other than 'existing' goes on to the creating path below.
  if (body.mode === 'existing') {
    const contract = reach.row(
      caller,
      'client_contracts',
      nonEmptyText(body, 'client_contract_id'),
    );
    // Thrown before the first database write of the adoption, so a refused contract leaves nothing
    // behind.
    if (contract.status !== 'active') throw adoptionConflict('contract_not_active');
    return contract;
  }
  const company_id = reach.company(caller);
  const title = text.optional(body, 'contract_title') ?? 'Coaching';
  const person = {
    email: String(submission.email),
    first_name: String(submission.first_name),
    last_name: String(submission.last_name),
  };
  // May find nobody; obstacleFor receives that result as well and decides for both cases.
  const known = profileWithEmail(database, person.email);
  const obstacle = obstacleFor(database, known, company_id);
  // Must come before createClientProfile, or a refused adoption would already have added a
  // profile.
  if (obstacle) throw adoptionConflict(obstacle);
  // A person known by email keeps their profile, so a second submission from the same address adds
  // a contract and not a second person.
  const { id: client_id } = known ?? createClientProfile(database, person);
  // The contract starts on the day of adoption, however long the submission has waited.
  const start_date = database.clock.today();
  return database.write('client_contracts', {
    company_id,
    client_id,
    title,
    status: 'active',
    start_date,
  });
}

/** The client gets the questionnaire as they saw it, already answered. */
function fileAnswers(database: Database, contract: Row, submission: Entry) {
  // Contracts call the person client_id, survey rows call them user_id; the rename lets the
  // shorthand below fill the right column.
  const { company_id, client_id: user_id } = contract;
  // Each adoption writes its own survey from the snapshot, so later edits to the template don't
  // change what was answered. With client_contract_id set, assertPublishable refuses it as the
  // target of a public link.
  const survey = database.write('surveys', {
    company_id,
    client_contract_id: contract.id,
    name: submission.survey_name,
    survey_type: 'onboarding',
    configuration: submission.configuration_snapshot,
    is_active: false,
  });
  const ofSurvey = { company_id, user_id, survey_id: survey.id };
  // The time of submission, not of adoption, dates the response, its completion and the metric
  // entries.
  const { answers, duration_ms, created_at: submitted_at } = submission;
  const response = database.write('survey_responses', {
    ...ofSurvey,
    answers,
    duration_ms,
    submitted_at,
    metadata: { schema: snapshotOf(parseFormSchema(submission.configuration_snapshot)) },
  });
  // Needs the response's id, so it is written after it. The first ten characters of the timestamp
  // are its calendar day.
  const completion = database.write('survey_completions', {
    ...ofSurvey,
    response_id: response.id,
    status: 'COMPLETED',
    scheduled_date: String(submitted_at).slice(0, 10),
    completed_at: submitted_at,
  });
  // Keyed by table name, so that adopt can spread the lists straight into syncRows.of.
  return { surveys: [survey], survey_responses: [response], survey_completions: [completion] };
}

/** The answers that the form marks as measurements, by metric key. */
function measurementsOf({ configuration_snapshot, answers }: Entry): Map<string, number> {
  const tracked = [...metricKeysFor(parseFormSchema(configuration_snapshot))];
  // An answer without a finite number is dropped, while 0 is kept because only null is tested. If
  // two questions share a metric key, the later number wins.
  return new Map(
    tracked.flatMap(([name, metricKey]) => {
      const value = finiteOrNull(asRecord(answers)[name]);
      return value === null ? [] : [[metricKey, value]];
    }),
  );
}

/**
 * A key without a row in progress_metrics is still recorded, with metric_id and unit null, so the
 * number isn't lost.
 */
function record(database: Database, response: Row, metric_key: string, value_number: number): Row {
  const [metric] = database.find('progress_metrics', (row) => row.metric_key === metric_key);
  return database.write('metric_entries', {
    company_id: response.company_id,
    user_id: response.user_id,
    metric_id: metric?.id ?? null,
    metric_key,
    unit: metric?.unit ?? null,
    value_number,
    measured_at: response.submitted_at,
    source_type: 'survey',
    source_id: response.id,
  });
}

/** The form's consent covers the height and weight in it. A client's own decision is left alone. */
function shareBodyData(
  database: Database,
  { company_id, client_id }: Row,
  submission: Entry,
): void {
  // Any row of this person counts, even a revoked one, so adopting a new form can't switch sharing
  // back on after they withdrew.
  if (database.find('health_data_consent', (row) => row.user_id === client_id).length > 0) return;
  // Consent dates from when the form was sent, which is when the person gave it.
  const consent = { category: 'body', granted_at: submission.created_at, revoked_at: null };
  database.write('health_data_consent', { company_id, user_id: client_id, ...consent });
}

/** Returns the id of the conversation. */
function greet(parts: ServerParts, caller: Caller, clientId: string, content: string): string {
  // The message needs a conversation to go into, so this one is obtained first.
  const conversation = new Conversations(parts.database).direct(caller, clientId);
  new Messages(parts).post(caller, conversation, { id: randomUUID(), content });
  return String(conversation.id);
}

/**
 * The upper bound of randomInt is exclusive, so the code runs from 100000 to 999999 and has six
 * digits without padding. invitationOf later shows the stored status 'sent' as 'pending'.
 */
const invite = (database: Database, caller: Caller, submission: Entry, message: string): Row =>
  database.write('invitation_tokens', {
    company_id: caller.companyId,
    invited_by: caller.userId,
    invited_email: submission.email,
    invited_role: 'client',
    invitation_message: message,
    status: 'sent',
    numeric_code: String(randomInt(100_000, 1_000_000)),
    expires_at: `${addDays(database.clock.today(), INVITATION_DAYS)}T00:00:00.000Z`,
    sent_count: 1,
    last_sent_at: database.clock.instant(),
  });

/** Makes a prospect a client, or files the submission under a contract that they have. */
export function adopt(parts: ServerParts, caller: Caller, submission: Entry, body: UnknownRecord) {
  const { database, syncRows } = parts;
  const trainerIds = textList.optional(body, 'assign_trainer_ids') ?? [];
  const message = text.optional(body, 'invitation_message') ?? '';
  const contract = contractFor(parts, caller, submission, body);
  const { phone } = submission;
  const measurements = measurementsOf(submission);
  // With an existing contract, neither consent nor height and weight in the profile are touched;
  // the numbers still become metric entries.
  if (body.mode === 'new') shareBodyData(database, contract, submission);
  // Whoever comes back and leaves them out keeps those of the last time.
  const [height_cm, weight_kg] = ['height_cm', 'body_weight'].map((key) => measurements.get(key));
  // Spreading false, undefined or 0 adds no key, so a missing measurement never reaches the write
  // as an empty value. The phone is copied only on an explicit true and when one was given.
  const profile = database.write('profiles', {
    id: contract.client_id,
    ...(body.mode === 'new' && {
      ...(height_cm && { height_cm }),
      ...(weight_kg && { weight_kg }),
    }),
    ...(body.copy_phone === true && phone !== null && { phone }),
  });
  const filed = fileAnswers(database, contract, submission);
  const rows = syncRows.of({
    profiles: [profile],
    client_contracts: [contract],
    client_trainer_assignments: assignTrainers(database, contract, trainerIds),
    ...filed,
  });
  // One entry per measurement: a form with height and weight as metrics gives metrics_written 2.
  const entries = filed.survey_responses.flatMap((response) =>
    [...measurements].map(([key, value]) => record(database, response, key, value)),
  );
  // An empty text counts as no greeting: no conversation is opened and conversation_id stays null.
  const greeting = text.optional(body, 'first_message');
  const invitation =
    body.send_invitation === true ? invite(database, caller, submission, message) : null;
  return {
    client_id: profile.id,
    contract_id: contract.id,
    invitation_id: invitation?.id ?? null,
    metrics_written: entries.length,
    conversation_id: greeting ? greet(parts, caller, String(profile.id), greeting) : null,
    ...rows,
  };
}
