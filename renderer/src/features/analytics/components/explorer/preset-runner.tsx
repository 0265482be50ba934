/*
 * Connects the choice of a preset with the job it starts. The chosen run is kept in the outer
 * component and handed down with its setter; the inner one passes both to the run hook, which
 * gives back the job and the actions on it. Selecting a preset calls run, and the job's status
 * then decides between banner, note and result.
 */
import { type Dispatch, type ReactNode, type SetStateAction, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { useAnalyticsPresets, useDeletePreset } from '../../hooks/use-analytics-jobs';
import { type PresetRun, usePresetRun } from '../../hooks/use-preset-run';
import { AnalyticsOfflineGuard } from '../analytics-offline-guard';
import { JobStatusBanner } from '../job-status-banner';
import { Muted } from '../parts';
import { JobResultDisplay } from './job-result-display';
import { PresetSelector } from './preset-selector';

interface PresetRunnerProps {
  clientId: string;
  compact?: boolean;
  /** Stands above the presets, and like them only while the server can be reached. */
  header?: ReactNode;
}

/** The presets, and below them the job of the chosen one. */
export function PresetRunner({ header, ...props }: PresetRunnerProps) {
  // Outside the guard, so that a lost connection does not take the analysis with it.
  const [current, setCurrent] = useState<PresetRun | null>(null);
  return (
    <AnalyticsOfflineGuard>
      <div>
        {header}
        <Presets {...props} current={current} setCurrent={setCurrent} />
      </div>
    </AnalyticsOfflineGuard>
  );
}

/**
 * The header is left out because the outer component draws it itself.
 */
interface PresetsProps extends Omit<PresetRunnerProps, 'header'> {
  current: PresetRun | null;
  setCurrent: Dispatch<SetStateAction<PresetRun | null>>;
}

function Presets({ clientId, compact = false, current, setCurrent }: PresetsProps) {
  const { t } = useTranslation();
  const presets = useAnalyticsPresets();
  // The run is forgotten only once the deletion has succeeded. After a refusal the preset stays
  // checked and its analysis stays on the page.
  const remove = useDeletePreset();
  const { activePresetId, submitting, job, run, retry, forget } = usePresetRun(
    clientId,
    current,
    setCurrent,
  );

  // The job is read only while a preset is active; otherwise a prompt to choose one takes its
  // place. The banner covers waiting, running and failed jobs, so only cancelled and completed
  // ones need a branch of their own here.
  return (
    <div className="flex flex-col gap-6">
      <ReadView read={presets}>
        {(list) => (
          <PresetSelector
            presets={list}
            activePresetId={activePresetId}
            submitting={submitting}
            onSelect={run}
            onDelete={(id) => remove.mutate(id, { onSuccess: () => forget(id) })}
          />
        )}
      </ReadView>
      {activePresetId ? (
        <ReadView read={job}>
          {(shown) => (
            <>
              <JobStatusBanner job={shown} onRetry={retry} />
              {shown.status === 'cancelled' && <Muted>{t('analytics.explorer.cancelled')}</Muted>}
              {shown.status === 'completed' && (
                <JobResultDisplay jobType={shown.jobType} result={shown.result} compact={compact} />
              )}
            </>
          )}
        </ReadView>
      ) : (
        <Muted>{t('analytics.explorer.choosePreset')}</Muted>
      )}
    </div>
  );
}
