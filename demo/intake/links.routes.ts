/*
 * Lets staff list, create, change and delete public links to survey templates, and draw their QR
 * codes. Request settings pass through settingsOf, and a link being created or switched on must
 * also pass assertPublishable. Replies go through shown, which hides the access code and adds the
 * current limits.
 */
import { randomUUID } from 'node:crypto';
import { isText, type UnknownRecord } from '@shared/core/guards';
import { parseFormSchema, questionsOf } from '@shared/surveys/form-schema';
import { isExhausted } from '@shared/surveys/public-link-state';
import { toBuffer } from 'qrcode';
import type { Entry } from '../company/collection';
import { Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { boolean, nonEmptyText, text, textList } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { intakeState, limitsOf, linkAddress } from './intake-state';

/**
 * Applies only to a code that isn't empty; an empty one passes and leaves the link without a code.
 */
const SHORTEST_ACCESS_CODE = 4;
/**
 * Spread before the request's settings, so whatever the request leaves out has a defined value.
 */
const UNRESTRICTED = { label: '', assign_trainer_ids: [], expires_at: null, max_submissions: null };

const invalid = (reason: string, more: UnknownRecord = {}) =>
  new Refusal(422, 'INTAKE_LINK_INVALID', 'The link cannot be published', { reason, ...more });

/** The settings that a request changes. */
function settingsOf(body: UnknownRecord): UnknownRecord {
  const access_code = text.optional(body, 'access_code');
  if (access_code && access_code.length < SHORTEST_ACCESS_CODE) throw invalid('access_code_length');
  const { expires_at, max_submissions, daily_cap } = body;
  // Only numbers are checked, so null passes and stands for no limit. A max_submissions of 0 is
  // refused with the reason max_submissions_range.
  for (const [name, cap] of Object.entries({ max_submissions, daily_cap })) {
    if (typeof cap === 'number' && cap < 1) throw invalid(`${name}_range`);
  }
  const given = {
    label: text.optional(body, 'label'),
    is_active: boolean.optional(body, 'is_active'),
    assign_trainer_ids: textList.optional(body, 'assign_trainer_ids'),
    access_code,
    expires_at,
    max_submissions,
    daily_cap,
  };
  // Undefined means not mentioned and is dropped, so a PATCH keeps the stored value. Null stays,
  // which lets a request clear expires_at.
  return Object.fromEntries(Object.entries(given).filter(([, value]) => value !== undefined));
}

/**
 * Checks run in a fixed order and the first failure is the one reported.
 */
function assertPublishable(survey: Row, { privacy_url, imprint_url }: UnknownRecord): void {
  if (survey.client_contract_id) throw invalid('survey_not_template');
  if (!survey.is_active) throw invalid('survey_not_published');
  // One file question is enough to refuse the form; its name goes into the error so that staff can
  // find it.
  const upload = questionsOf(parseFormSchema(survey.configuration)).find(
    ({ type }) => type === 'file',
  );
  if (upload) throw invalid('survey_has_file_question', { question_name: upload.name });
  if (!privacy_url) throw invalid('privacy_url_missing');
  // The privacy address is required by now, while the imprint may be missing and is checked only
  // when filled in.
  for (const [name, address] of Object.entries({ privacy_url, imprint_url })) {
    if (isText(address) && address && !URL.canParse(address)) throw invalid(`${name}_invalid`);
  }
}

/** The public links of survey templates. */
export const routes: RouteFamily = (parts) => {
  const { documents, reach } = parts;
  const { links } = intakeState(documents);

  // The access code is taken out and only its presence is reported. limitsOf comes last, so its
  // normalised is_active, expires_at and max_submissions replace the stored ones.
  const shown = (company: string, { access_code, ...link }: Entry) => ({
    ...link,
    url: linkAddress(link.id),
    has_access_code: Boolean(access_code),
    ...limitsOf(parts, company, link),
  });

  return [
    route('GET /api/v2/staff/survey-public-links', ({ request, caller }) => {
      const company = reach.company(caller);
      const survey = request.query.get('survey_id');
      const found = links.all(company).filter(({ survey_id }) => !survey || survey_id === survey);
      return json(found.map((link) => shown(company, link)));
    }),

    route('POST /api/v2/staff/survey-public-links', ({ request, caller }) => {
      const company = reach.company(caller);
      const body = request.json();
      const survey = reach.row(caller, 'surveys', nonEmptyText(body, 'survey_id'));
      assertPublishable(survey, documents.read('intake', company));
      // Settings are spread over this on storing, so a link can also be created switched off.
      const link = { id: randomUUID(), survey_id: survey.id, is_active: true, ...UNRESTRICTED };
      return json(shown(company, links.put(company, { ...link, ...settingsOf(body) })), 201);
    }),

    route('PATCH /api/v2/staff/survey-public-links/:id', ({ request, params, caller }) => {
      const company = reach.company(caller);
      const changes = settingsOf(request.json());
      // settingsOf never returns survey_id, so a link stays with its survey for life.
      const link: Entry = { ...links.get(company, params.id), ...changes };
      // Checked only when the request switches the link on. Relabelling or switching off still
      // works after the survey was unpublished.
      if (changes.is_active === true) {
        assertPublishable(
          reach.row(caller, 'surveys', String(link.survey_id)),
          documents.read('intake', company),
        );
        // Judged on the merged link, so a request that raises max_submissions and reactivates at
        // once is measured against the new limit.
        if (isExhausted(limitsOf(parts, company, link))) throw invalid('link_quota');
      }
      return json(shown(company, links.put(company, link)));
    }),

    route('DELETE /api/v2/staff/survey-public-links/:id', ({ params, caller }) => {
      const company = reach.company(caller);
      links.remove(company, links.get(company, params.id).id);
      return noContent;
    }),

    route('GET /api/v2/staff/survey-public-links/:id/qr', async ({ request, params, caller }) => {
      const { id } = links.get(reach.company(caller), params.id);
      // The code holds just the address built from the id, so changed settings don't invalidate
      // printed ones. A size that is missing, 0 or not a number becomes 512.
      const body = await toBuffer(linkAddress(id), {
        width: Number(request.query.get('size')) || 512,
      });
      return { status: 200, headers: { 'Content-Type': 'image/png' }, body };
    }),
  ];
};
