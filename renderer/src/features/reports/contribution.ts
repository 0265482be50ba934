/*
 * Registers the report pages under their page ids. Each entry pairs a dynamic import, which loads
 * the page's module only when called, with the name of the component that module exports.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

/**
 * The second argument is a plain string, so it has to change along with the export it names. The
 * ids are keys that must stay the same for whatever opens these pages.
 */
export const contribution: Contribution = {
  pages: {
    'analytics-staff': lazy(() => import('./pages/staff-performance-page'), 'StaffPerformancePage'),
    'analytics-team-activity': lazy(() => import('./pages/team-activity-page'), 'TeamActivityPage'),
    'analytics-churn': lazy(() => import('./pages/churn-prediction-page'), 'ChurnPredictionPage'),
    'analytics-cohort': lazy(() => import('./pages/cohort-analytics-page'), 'CohortAnalyticsPage'),
    'analytics-funnel': lazy(() => import('./pages/funnel-analytics-page'), 'FunnelAnalyticsPage'),
    'analytics-communication': lazy(
      () => import('./pages/communication-analytics-page'),
      'CommunicationAnalyticsPage',
    ),
    'analytics-engagement': lazy(
      () => import('./pages/engagement-overview-page'),
      'EngagementOverviewPage',
    ),
    'analytics-revenue': lazy(() => import('./pages/revenue-page'), 'RevenuePage'),
    'analytics-surveys': lazy(() => import('./pages/survey-insights-page'), 'SurveyInsightsPage'),
    'analytics-exercise': lazy(
      () => import('./pages/exercise-progression-page'),
      'ExerciseProgressionPage',
    ),
    'analytics-prs': lazy(() => import('./pages/pr-tracker-page'), 'PRTrackerPage'),
  },
};
