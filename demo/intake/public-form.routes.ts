/*
 * Accepts a filled-in public form without a signed-in caller. The link's id leads to its company,
 * the access code is compared, and the answers are reduced to the questions that were visible. The
 * submission is stored with a copy of the form as it is at that moment, and then the people
 * concerned are notified.
 */
import { randomUUID } from 'node:crypto';
import { isOneOf } from '@shared/core/guards';
import { parseFormSchema } from '@shared/surveys/form-schema';
import { isLinkReachable } from '@shared/surveys/public-link-state';
import { SurveyEvaluation } from '@shared/surveys/survey-evaluation';
import type { Entry } from '../company/collection';
import { forbidden, notFound } from '../http/refusal';
import { json } from '../http/reply';
import { nonEmptyText, record, text } from '../http/request';
import { openRoute } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { intakeState, limitsOf, trainersOf } from './intake-state';

/** What the public page of a link sends when somebody has filled it in. */
export const routes: RouteFamily = (parts) => {
  const { database, documents } = parts;
  const { links, submissions } = intakeState(documents);

  // There is no caller to name the company, so each one is searched for the id. An unknown link
  // and one that is expired, full or switched off give the same answer.
  function liveLink(id: unknown) {
    for (const company of database.find('companies').map((row) => String(row.id))) {
      const link = links.find(company, id);
      if (link && isLinkReachable(limitsOf(parts, company, link), Number(database.clock.now())))
        return { company, link };
    }
    throw notFound('Link');
  }

  /** The link's trainers are notified, and so are the company's leaders. */
  function notify(company_id: string, link: Entry, submission: Entry): void {
    const leaders = database.find(
      'user_company_roles',
      (row) => row.company_id === company_id && isOneOf(['owner', 'manager'], row.role),
    );
    // The set keeps somebody who is both trainer and leader from being told twice: trainers a and
    // b with leaders b and c make three notifications.
    for (const recipient_id of new Set([
      ...trainersOf(link),
      ...leaders.map((row) => row.user_id),
    ])) {
      database.write('notifications', {
        company_id,
        recipient_id,
        type: 'info',
        title: 'Neue Anamnese',
        message: `${submission.first_name} ${submission.last_name} hat „${submission.survey_name}“ ausgefüllt.`,
        is_read: false,
        metadata: {
          push_type: 'intake_received',
          data: { company_id, submission_id: submission.id },
        },
      });
    }
  }

  return [
    openRoute('POST /api/v2/public/intake/:id', ({ request, params }) => {
      const body = request.json();
      const { company, link } = liveLink(params.id);
      // Compared exactly, including upper and lower case. A link without a code ignores whatever
      // the request sends.
      if (link.access_code && body.access_code !== link.access_code)
        throw forbidden('Wrong access code');
      const survey = database.live('surveys', link.survey_id);
      const given = record(body, 'answers');
      // Evaluates the form against the raw answers; keys outside the visible set, such as those of
      // hidden questions, are filtered out before storing.
      const { visibleAnswerKeys } = SurveyEvaluation.of(
        parseFormSchema(survey?.configuration),
        given,
      );
      // One instant serves both consents and created_at, so the three can't differ.
      const consent = { version: '2', accepted_at: database.clock.instant() };
      // Email is trimmed and lower-cased because the inbox counts repeats by strict equality. A
      // duration that is missing or not a number becomes 0. The form is copied so that adoption
      // reads the version that was answered.
      const submission = submissions.put(company, {
        id: randomUUID(),
        link_id: link.id,
        survey_id: link.survey_id,
        survey_name: survey?.name,
        first_name: nonEmptyText(body, 'first_name'),
        last_name: nonEmptyText(body, 'last_name'),
        email: nonEmptyText(body, 'email').trim().toLowerCase(),
        phone: text.optional(body, 'phone') ?? null,
        lang: text.optional(body, 'lang') ?? 'de',
        status: 'new',
        created_at: consent.accepted_at,
        duration_ms: Number(body.duration_ms) || 0,
        adopted: null,
        configuration_snapshot: survey?.configuration,
        answers: Object.fromEntries(
          Object.entries(given).filter(([key]) => visibleAnswerKeys.has(key)),
        ),
        consent: { privacy: consent, health: consent },
      });
      // Comes after storing, because the notification carries the submission's id.
      notify(company, link, submission);
      return json({ id: submission.id }, 201);
    }),
  ];
};
