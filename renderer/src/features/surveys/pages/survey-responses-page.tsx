/*
 * Shows the responses to one survey, either from everybody or narrowed to one person by `userId`,
 * with key figures above the list. Survey, responses and completions are read separately, and only
 * the responses decide through `ReadView` whether the body appears. The other two add to it as
 * they arrive: the survey gives the titles, the completions give the answered check-ins and help
 * to resolve a linked response.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ClientLink } from '@/components/client-link';
import { PageFrame } from '@/components/layout/page-frame';
import { ReadView } from '@/components/read-view';
import { KpiRow } from '@/components/ui/kpi-row';
import { KpiTile } from '@/components/ui/kpi-tile';
import type { PageProps } from '@/features/contribution';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { useOncePerMount } from '@/hooks/use-once-per-mount';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { NO_VALUE } from '@/lib/format';
import { trackUsage } from '@/lib/usage/reporting';
import { ResponseList } from '../components/responses/response-list';
import { useSurveyCompletions, useSurveyResponses } from '../hooks/use-survey-responses';
import { useAnsweredSurvey } from '../hooks/use-surveys';
import { answeredCheckIns, responseFigures, wholeMinutes } from '../lib/response-figures';

/**
 * `responseId` and `userId` are optional: the first marks a response to point out, the second
 * narrows both reads to one person.
 */
export function SurveyResponsesPage({ params: { surveyId = '', responseId, userId } }: PageProps) {
  const { t } = useTranslation();
  const personName = usePersonNameResolver();
  const { survey, pasts } = useAnsweredSurvey(surveyId);
  const read = useSurveyResponses(surveyId, userId);
  // Falls back to an empty list while loading or after an error, so the page doesn't wait for the
  // completions. They also translate a link: if `responseId` is 'c7' and the completion 'c7' has
  // the `response_id` 'r3', the list gets 'r3'. If no completion matches, or it has no response
  // yet, the id is passed on as it came.
  const completions = useSurveyCompletions(surveyId, userId).data ?? [];
  const once = useOncePerMount();
  // `surveyId` is deliberately no dependency: the event belongs to opening the page, so new data
  // or another render doesn't send it again.
  useEffect(() => once('viewed', () => trackUsage('survey_responses_viewed')), [once]);
  // A notification may name the scheduled completion instead of its response.
  const linkedId = completions.find(({ id }) => id === responseId)?.response_id ?? responseId;
  // The figures are computed on each render, also before the data is there, hence the empty list.
  const responses = read.data ?? [];
  const { submitted, respondents, meanDurationMs } = responseFigures(responses);
  // A client's own copy has one respondent, whether or not the link here names them.
  const person = userId ?? (survey?.clientContractId ? responses[0]?.userId : null);
  // Leaves out what is missing, together with its separator: a person and a survey give “Anna ·
  // Weekly check-in”, a survey alone gives “Weekly check-in”.
  const name = [person && personName(person), survey?.name].filter(Boolean).join(' · ');
  // Passes no title until the survey's name is known, so the tab never reads “Responses:” with
  // nothing behind it.
  useEditorTabTitle(survey?.name && t('surveys.responsesPage.tabTitle', { name }));

  // The figures are left out when a survey without a client contract has no responses. Counting
  // people and check-ins says little about one person, so these two tiles disappear once `person`
  // is known. Missing completions and a null duration show `NO_VALUE`, not 0, which would look
  // like a measured result. The newest response opens by itself only when the page was opened for
  // one person without naming a response.
  return (
    <PageFrame
      title={survey?.name ?? t('surveys.responsesPage.responses')}
      subtitle={person && <ClientLink clientId={person} />}
      className="max-w-rows"
    >
      <ReadView read={read}>
        {(responses) => (
          <>
            {(responses.length > 0 || survey?.clientContractId) && (
              <KpiRow>
                <KpiTile label={t('surveys.responsesPage.responses')} value={submitted} />
                {!person && (
                  <>
                    <KpiTile label={t('surveys.responsesPage.respondents')} value={respondents} />
                    <KpiTile
                      label={t('surveys.responsesPage.completed')}
                      value={completions.length > 0 ? answeredCheckIns(completions) : NO_VALUE}
                    />
                  </>
                )}
                <KpiTile
                  label={t('surveys.responsesPage.duration')}
                  value={meanDurationMs === null ? NO_VALUE : wholeMinutes(meanDurationMs)}
                />
              </KpiRow>
            )}
            <ResponseList
              responses={responses}
              survey={survey}
              pasts={pasts}
              linkedId={linkedId}
              opensNewest={Boolean(userId && !responseId)}
            />
          </>
        )}
      </ReadView>
    </PageFrame>
  );
}
