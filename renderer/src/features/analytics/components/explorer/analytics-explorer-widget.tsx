/*
 * Stacks the onboarding tour, an optional form for a new preset and the runner for one client's
 * presets. The create button lives in the header handed to PresetRunner, but the state it sets is
 * kept here, because the form is rendered beside the runner and not inside it. The job panel sits
 * in the same header.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { AnalyticsJobPanel } from './analytics-job-panel';
import { AnalyticsOnboardingTour } from './analytics-onboarding-tour';
import { AnalyticsPresetForm } from './analytics-preset-form';
import { PresetRunner } from './preset-runner';

/** Analyses of one client that the server computes. */
export function AnalyticsExplorerWidget({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  // Closing unmounts the form, so the next opening starts with an empty draft. The create button
  // is disabled meanwhile.
  const [isCreating, setCreating] = useState(false);
  return (
    <div className="flex flex-col gap-6">
      <AnalyticsOnboardingTour />
      {/* Outside the runner's guard, so that a lost connection does not take the draft with it. */}
      {isCreating && <AnalyticsPresetForm clientId={clientId} onClose={() => setCreating(false)} />}
      <PresetRunner
        clientId={clientId}
        header={
          <header className="mb-2 flex items-center gap-2">
            <h2 className="mr-auto font-semibold">{t('analytics.explorer.presetsAria')}</h2>
            <Button variant="secondary" disabled={isCreating} onClick={() => setCreating(true)}>
              <UIcon name="plus" size={14} />
              {t('analytics.explorer.createPreset')}
            </Button>
            <AnalyticsJobPanel />
          </header>
        }
      />
    </div>
  );
}
