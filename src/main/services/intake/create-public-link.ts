import type { CreateSurveyLinkInput, SurveyPublicLink } from '@shared/surveys/intake';
import { fetchList, fetchRecord } from '../sdk/call-endpoint';
import { hasValues, sendOnce } from '../sdk/send-once';

const LINKS = '/api/v2/staff/survey-public-links';

/** Of a link that was asked for without limits, until somebody closes it or gives it some. */
const OPEN = { is_active: true, expires_at: null, max_submissions: null };

/** A second one would be on some of the posters, and count its submissions by itself. */
export function createPublicLink(body: CreateSurveyLinkInput): Promise<SurveyPublicLink> {
  const { survey_id, access_code, ...settings } = body;
  const isThisOne = hasValues({ ...OPEN, ...settings, has_access_code: Boolean(access_code) });
  return sendOnce(
    ['public link', body],
    () => fetchRecord<SurveyPublicLink>(`POST ${LINKS}`, { body }, ['id', 'url', 'label']),
    async () => {
      const links = await fetchList<SurveyPublicLink>(`GET ${LINKS}`, { query: { survey_id } });
      return links.find((link) => isThisOne(link) && !link.submission_count);
    },
  );
}
