/*
 * Turns a substance, its doses and its scenarios into a chart, or into an empty state that says
 * why there is none. The doses become a baseline first, then substanceCurve combines that with the
 * scenarios and the parameters of the form. Issues of the baseline and errors of scenarios are
 * listed below in either case, so a drawn curve also shows what it lacks.
 */
import { useEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState, UIcon } from '@/components/ui';
import { useMedicationUsage } from '../hooks/use-medication-usage';
import type { MedicationData, TimeAssumption } from '../lib/dose-sources';
import {
  baselineOf,
  type MedicationWindow,
  type Scenario,
  substanceCurve,
} from '../lib/substance-curve';
import { modelParameters, type ParameterForm, type Substance } from '../lib/substances';
import { MedicationChart } from './medication-chart';

interface SubstanceViewProps {
  substance: Substance;
  data: MedicationData;
  window: MedicationWindow;
  /** Null for the planned doses. */
  assumption: TimeAssumption | null;
  form: ParameterForm;
  scenarios: readonly Scenario[];
}

/** One substance's curve, with everything that is missing from it. */
export function SubstanceView({
  substance,
  data,
  window,
  assumption,
  form,
  scenarios,
}: SubstanceViewProps) {
  // Texts are resolved here, before the calculation, so series and errors come back with labels
  // ready to show.
  const { t } = useTranslation();
  const report = useMedicationUsage();
  // Apart from the curve: placing a year of doses on the client's clock is the slow half.
  const baseline = useMemo(
    () => baselineOf(substance, data, window, assumption),
    [substance, data, window, assumption],
  );
  // Runs on every render, while the memoized baseline is reused when only the form or a scenario
  // changes. A scenario with a blank label gets the general one.
  const { series, scenarioErrors, failure } = substanceCurve({
    baseline: {
      ...baseline,
      label: t(assumption ? 'medication.assumedHistory' : 'medication.planned'),
      assumption: assumption !== null,
    },
    scenarios: scenarios.map((each) => ({
      ...each,
      label: each.label.trim() || t('medication.scenario'),
    })),
    window,
    parameters: modelParameters(form),
  });
  const isDrawn = series.length > 0;
  // There is no dependency list, so this runs after each render and calls report again as long as
  // a curve is drawn.
  useEffect(() => {
    if (isDrawn) report('chart');
  });

  return (
    <>
      <div className="grid min-h-67 items-center">
        {isDrawn ? (
          <MedicationChart
            series={series}
            window={window}
            unit={form.concentration ? 'mg/L' : 'mg'}
          />
        ) : (
          <EmptyState
            icon={failure ? 'alert-triangle' : 'chart-line'}
            title={t('medication.noCurve')}
            description={t(
              failure ?? (baseline.issues.size > 0 ? 'medication.seeIssues' : 'medication.noDoses'),
            )}
          />
        )}
      </div>
      {[...baseline.issues].map(([issue, names]) => (
        <Issue key={issue} text={`${[...names].join(', ')}: ${t(`medication.issues.${issue}`)}`} />
      ))}
      {scenarioErrors.map((error) => (
        <Issue key={error.id} text={`${error.label}: ${t(error.failure)}`} />
      ))}
    </>
  );
}

/**
 * The status role lets screen readers announce a message that appears after an edit.
 */
export const Issue = ({ text }: { text: string }) => (
  <p role="status" className="flex items-start gap-2">
    <UIcon name="alert-triangle" className="mt-0.5 shrink-0 text-warning-ink" />
    {text}
  </p>
);
