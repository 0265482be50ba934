/*
 * Registers the pages, the sidebar and the client panel of the surveys feature. Each is imported
 * lazily, and the second argument must match the name that the module exports.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'survey-list': lazy(() => import('./pages/survey-list-page'), 'SurveyListPage'),
    'survey-builder': lazy(() => import('./pages/survey-builder-page'), 'SurveyBuilderPage'),
    'survey-responses': lazy(() => import('./pages/survey-responses-page'), 'SurveyResponsesPage'),
    'intake-inbox': lazy(() => import('./pages/intake-inbox-page'), 'IntakeInboxPage'),
  },
  sidebars: { surveys: lazy(() => import('./components/survey-sidebar'), 'SurveySidebar') },
  panels: {
    surveys: lazy(() => import('./panels/client-survey-panel'), 'ClientSurveyPanelWrapper'),
  },
};
