/*
 * Draws the button that acts on an available update, either by restarting the app or by opening an
 * address. The update status decides both the label and the action, so the two stay in step.
 */
import type { UpdateCheckStatus } from '@shared/bridge/members/updates';
import { useTranslation } from 'react-i18next';
import { Button, type ButtonVariant } from '@/components/ui/button';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { request } from '@/lib/ipc/bridge-calls';
import { openExternal } from '@/lib/open-external';
import { trackUsage } from '@/lib/usage/reporting';
import { updateAddress } from '../lib/update-offer';

const quitAndInstall = request('quitAndInstall');

interface InstallUpdateButtonProps {
  status: UpdateCheckStatus;
  variant: ButtonVariant;
}

/** Restarts into a downloaded update, or opens its download. With neither there is no button. */
export function InstallUpdateButton({ status, variant }: InstallUpdateButtonProps) {
  const { t } = useTranslation();
  const restart = useIpcMutation(() => quitAndInstall());
  const isDownloaded = status.status === 'update-downloaded';
  const url = updateAddress(status);
  // From here on at least one of the two ways exists.
  if (!isDownloaded && !url) return null;

  const install = () => {
    // Reported first, because the restart may end the app before later code runs.
    trackUsage('update_prompt', { action: 'install' });
    // A downloaded update takes precedence even if there is an address too.
    if (isDownloaded) restart.mutate();
    else if (url) openExternal(url);
  };
  return (
    <Button variant={variant} size="sm" loading={restart.isPending} onClick={install}>
      {t(isDownloaded ? 'settings.about.restartNow' : 'settings.about.download')}
    </Button>
  );
}
