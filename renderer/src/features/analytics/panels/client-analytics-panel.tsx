/*
 * Draws a client's analytics as a panel of cards, in stages, so that the top appears before the
 * long rest. ClientAnalyticsView hands the loaded analytics to Sections, which draws Summary at
 * once and Details in a later render. Beside that view, SectionQueries starts queries for the
 * lower cards and draws nothing. Both stages rest on the same step, a deferred value that is false
 * in the first render and true in the one that follows.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { memo, useDeferredValue } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { Card } from '@/components/ui/card';
import type { PanelProps } from '@/features/contribution';
import { useEquipmentMachineLabels } from '@/features/exercises/hooks/use-equipment-variants';
import { useCompanyId } from '@/hooks/use-company-id';
import { StartsQueries } from '@/lib/query/starts-queries';
import { openTab } from '@/stores/layout-store';
import { ClientAlerts } from '../components/client-alerts';
import { ClientAnalyticsView, RefreshAnalytics } from '../components/client-analytics-view';
import { ClientReportExportPanel } from '../components/client-report-export-panel';
import { PresetRunner } from '../components/explorer/preset-runner';
import { AdherenceScorecard } from '../components/panel/adherence-scorecard';
import { CommunicationSection } from '../components/panel/communication-section';
import { GoalProgressBridgeWidget } from '../components/panel/goal-progress-bridge-widget';
import { GoalsSection } from '../components/panel/goals-section';
import { LongevitySection } from '../components/panel/longevity-section';
import { NextActionsStrip } from '../components/panel/next-actions-strip';
import { NutritionSection } from '../components/panel/nutrition-section';
import { OverviewSection } from '../components/panel/overview-section';
import { ProgressSection } from '../components/panel/progress-section';
import { SurveyMetricsWidget } from '../components/panel/survey-metrics-widget';
import { WorkoutSection } from '../components/panel/workout-section';
import { Columns, Group, Muted } from '../components/parts';
import { RiskList } from '../components/risk-list';
import { useGoalProgressBridge, useSurveyMetrics } from '../hooks/use-client-analytics';
import { useLatestMessages, useLatestNotes } from '../hooks/use-latest-contact';
import { usePRRollup } from '../hooks/use-portfolio-analytics';
import { useWeekRecap } from '../hooks/use-week-recap';
import { clientAnalyticsTab } from '../lib/client-analytics-tab';
import { REPORT_SECTIONS } from '../lib/report/report-types';

const COLUMN = 'flex flex-col gap-7';
/**
 * Communication is left out of what the panel offers for export. The list is built once for the
 * module, so the export panel gets the same array in each render.
 */
const EXPORTED = REPORT_SECTIONS.filter((section) => section !== 'includeCommunication');
/**
 * Shared by Summary and Details, whose keys are therefore short: "openPage" is looked up as
 * "analytics.clientPanel.openPage". Renaming the branch in the words means changing this prefix
 * too.
 */
const TEXTS = { keyPrefix: 'analytics.clientPanel' } as const;

/**
 * Sections renders a second time when the details are let in, with the same analytics object. The
 * memo lets the summary skip that render, which holds as long as "analytics" stays its only prop
 * and isn't copied on the way.
 */
const Summary = memo(function Summary({ analytics }: { analytics: ClientAnalytics }) {
  const { t } = useTranslation(undefined, TEXTS);
  const { clientId, clientName } = analytics;
  return (
    <div className="flex flex-col gap-4">
      <div className="flex items-start gap-2">
        <div className="mr-auto pt-0.5">
          <NextActionsStrip analytics={analytics} />
        </div>
        <RefreshAnalytics analytics={analytics} />
        <Button
          variant="secondary"
          size="sm"
          onClick={() => openTab(clientAnalyticsTab(clientId, clientName))}
        >
          <UIcon name="external-link" size={14} />
          {t('openPage')}
        </Button>
      </div>
      <AdherenceScorecard analytics={analytics} />
      <OverviewSection analytics={analytics} />
    </div>
  );
});

/**
 * Some cards are fed from the analytics already loaded, such as workout, goals and progress.
 * Others, such as the goal bridge, survey metrics, longevity and graphs, get no figures, just the
 * ids to work with. The risks card takes one of two forms: with 2 risks it shows a group headed by
 * that count, and with an empty list it hands over to ClientAlerts, with the "none" text as its
 * child.
 */
function Details({ analytics }: { analytics: ClientAnalytics }) {
  const { t } = useTranslation(undefined, TEXTS);
  // The same fallback as in SectionQueries, so the widgets below and the queries started early are
  // given the same company id.
  const companyId = useCompanyId() ?? '';
  const { clientId, workout, progress, goals, communication, risks } = analytics;
  return (
    <>
      <Columns>
        <div className={COLUMN}>
          <Card title={t('sections.workout')} icon="dumbbell">
            <WorkoutSection workout={workout} clientId={clientId} />
          </Card>
          <Card title={t('sections.goals')} icon="goal">
            <GoalsSection goals={goals} />
          </Card>
          <Card title={t('sections.goalBridge')} icon="bullseye-arrow">
            <GoalProgressBridgeWidget clientId={clientId} companyId={companyId} />
          </Card>
          <Card title={t('sections.nutrition')} icon="cutlery">
            <NutritionSection nutrition={analytics.nutrition} supplements={analytics.supplements} />
          </Card>
        </div>
        <div className={COLUMN}>
          <Card title={t('sections.progress')} icon="chart-line">
            <ProgressSection progress={progress} streaks={analytics.streaks} />
          </Card>
          <Card title={t('sections.surveyMetrics')} icon="clipboard">
            <SurveyMetricsWidget clientId={clientId} companyId={companyId} />
          </Card>
          <Card title={t('sections.communication')} icon="chat">
            <CommunicationSection communication={communication} clientId={clientId} />
          </Card>
          <Card title={t('sections.risks')} icon="alert-triangle">
            {risks.length > 0 ? (
              <Group title={t('risks.activeRisks', { count: risks.length })}>
                <RiskList risks={risks} form="panel" />
              </Group>
            ) : (
              <ClientAlerts analytics={analytics}>
                <Muted>{t('risks.none')}</Muted>
              </ClientAlerts>
            )}
          </Card>
        </div>
      </Columns>
      <Card title={t('sections.longevity')} icon="heart">
        <LongevitySection clientId={clientId} />
      </Card>
      <Card title={t('sections.graphs')} icon="server-rack-2">
        <PresetRunner clientId={clientId} compact />
      </Card>
      <Card title={t('sections.export')} icon="file-pdf" className="max-w-80">
        <ClientReportExportPanel analytics={analytics} sections={EXPORTED} />
      </Card>
    </>
  );
}

/** The details are several screens long and start a dozen queries, so the summary is drawn first. */
function Sections({ analytics }: { analytics: ClientAnalytics }) {
  // False when this component mounts, then true in a deferred render that React can interrupt.
  // Since the state belongs to the mount, the key that the panel sets on Sections makes another
  // client begin with the summary again.
  const showsDetails = useDeferredValue(true, false);
  return (
    <div className={COLUMN}>
      <Summary analytics={analytics} />
      {showsDetails && <Details analytics={analytics} />}
    </div>
  );
}

/**
 * Starts the sections' queries together with the panel's own, so that most have their figures when
 * they are drawn. Health and jobs, at the end of the panel, take longest and wait for their section.
 */
function SectionQueries({ clientId }: PanelProps): null {
  // The hooks below are called for the queries they start, and their results are dropped. Their
  // ids have to stay the same as those passed to the sections in Details, or the early start would
  // fetch something other than what is drawn later.
  const companyId = useCompanyId() ?? '';
  useWeekRecap(clientId);
  usePRRollup({ clientUserId: clientId });
  useEquipmentMachineLabels();
  useGoalProgressBridge(clientId, companyId);
  useSurveyMetrics(clientId, companyId);
  useLatestNotes(clientId);
  useLatestMessages(clientId);
  return null;
}

/** A client's analytics in short. It describes what was observed and never prescribes. */
export function ClientAnalyticsPanel({ clientId }: PanelProps) {
  // The main process then computes the panel's own figures first.
  const startsSections = useDeferredValue(true, false);
  // The queries are started beside the view and not inside its child function, so they don't wait
  // for the analytics to arrive. The key on Sections discards the state of one client's sections
  // when another client is shown.
  return (
    <>
      <ClientAnalyticsView clientId={clientId}>
        {(analytics) => <Sections key={clientId} analytics={analytics} />}
      </ClientAnalyticsView>
      {startsSections && (
        <StartsQueries>
          <SectionQueries clientId={clientId} />
        </StartsQueries>
      )}
    </>
  );
}
