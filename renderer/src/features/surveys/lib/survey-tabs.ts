/*
 * Opens the survey screens as tabs: the list and the intake inbox through screenTab, the builder
 * and the responses with a tab object built here. The latter two put the survey id into the tab
 * id, and their params carry what the page needs to load.
 */
import type { TabErrand } from '@shared/bridge/members/tabs';
import { i18n } from '@/i18n';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

interface Named {
  readonly id: string;
  readonly name?: string | null | undefined;
}

export const openSurveyList = (errand?: TabErrand) =>
  openTab(screenTab('survey-list', 'nav.surveys'), errand);

export const openIntakeInbox = () => openTab(screenTab('intake-inbox', 'surveys.intake.title'));

export const openSurveyBuilder = ({ id, name }: Named, clientId?: string) =>
  openTab({
    id: `survey-builder-${id}`,
    type: 'survey-builder',
    title: name ?? '',
    params: { surveyId: id, ...(clientId && { clientId }) },
  });

/** With `responseId`, at these answers. */
export function openSurveyResponses({ id, name }: Named, userId?: string, responseId?: string) {
  // A response wins over a person in the tab id: survey s with user u and response r gives
  // survey-responses-s-r, with u alone survey-responses-s-u, with neither survey-responses-s.
  const part = responseId ?? userId;
  openTab({
    id: `survey-responses-${id}${part ? `-${part}` : ''}`,
    type: 'survey-responses',
    title: i18n.t('surveys.responsesPage.tabTitle', { name }),
    params: {
      surveyId: id,
      ...(userId && { userId, clientId: userId }),
      ...(responseId && { responseId }),
    },
  });
}
