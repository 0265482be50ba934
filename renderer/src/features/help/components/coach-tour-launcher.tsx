import { useTranslation } from 'react-i18next';
import { SettingsGroup } from '@/components/settings-group';
import { Button } from '@/components/ui';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useAuthStore } from '@/stores/auth-store';
import { coachTourScope, readProgress, useCoachTourRequestStore } from '../lib/tour-progress';

export function CoachTourLauncher() {
  const { t } = useTranslation(undefined, { keyPrefix: 'coachTour' });
  const scope = useAuthStore(coachTourScope);
  // The whole store, so that a change of the progress renders this again.
  const { open } = useCoachTourRequestStore();
  // Only the main window has the places that the tour shows.
  if (!scope || getWindowMode().isDetached) return null;
  const { progress } = readProgress(scope);
  return (
    <SettingsGroup title={t('launcher.title')}>
      <p className="text-foreground-muted">{t('launcher.description')}</p>
      <div className="mt-3 flex justify-end gap-2">
        {progress && (
          <Button variant="ghost" onClick={() => open(true)}>
            {t('restart')}
          </Button>
        )}
        <Button variant="accent" onClick={() => open()}>
          {t(progress?.status === 'paused' ? 'resume' : 'start')}
        </Button>
      </div>
    </SettingsGroup>
  );
}
