/*
 * Shows a created public link: its address with a copy button, its QR picture, and buttons to save
 * the picture, open the address and finish. The link's state is worked out on render and decides
 * whether a hint or a warning badge stands beside the picture. The picture on screen and the saved
 * one are separate requests for the same link id, so saving doesn't reuse the loaded image. A
 * failed save ends in an error toast, while a failed load changes only the hint and leaves an icon
 * in the picture's place.
 */
import type { SurveyPublicLink } from '@shared/surveys/intake';
import { publicLinkState } from '@shared/surveys/public-link-state';
import { useTranslation } from 'react-i18next';
import { Badge, Button, Spinner, UIcon } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { copyText } from '@/lib/copy-text';
import { showErrorToast } from '@/lib/feedback';
import { wordedFailure } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';
import { unwrap } from '@/lib/ipc/unwrap';
import { openExternal } from '@/lib/open-external';
import { useLinkQr } from '../../hooks/use-intake';

const SHOWN_PIXELS = 512;
/**
 * Twice the size asked for on screen, and passed only when saving.
 */
const SAVED_PIXELS = 1024;
/** Leaves room for the rest of the file's name. */
const NAMED_LABEL_LENGTH = 100;

export function ResultStep({ link, onDone }: { link: SurveyPublicLink; onDone: () => void }) {
  const { t } = useTranslation();
  // Any state but 'live' swaps the hint for a badge, so a picture that failed to load is then not
  // mentioned in words.
  const state = publicLinkState(link);
  const qr = useLinkQr(link.id, SHOWN_PIXELS);
  const saving = useAction((reason) =>
    showErrorToast(wordedFailure(t('surveys.anamnese.qrSaveFailed'), reason)),
  );
  // The replacement swaps one character for one, so the cut length still holds: a label "Club A/B"
  // is saved as "anamnese-Club A-B.png". The promise is returned so that the action can follow the
  // save to its end and get its failure.
  const saveQr = () => {
    // A slash would end the name of a folder.
    const label = link.label.slice(0, NAMED_LABEL_LENGTH).replace(/[\\/]/g, '-');
    return ipc.intake.saveLinkQr(link.id, `anamnese-${label}.png`, SAVED_PIXELS).then(unwrap);
  };
  return (
    <div className="flex flex-col gap-4">
      <div>
        <p className="text-2xs text-foreground-muted">{t('surveys.anamnese.result.urlLabel')}</p>
        <div className="flex items-center gap-3">
          <p className="wrap-anywhere flex-1 select-all font-mono text-2xs">{link.url}</p>
          <Button variant="secondary" size="sm" onClick={() => copyText(link.url)}>
            <UIcon name="copy" size={14} />
            {t('common.copy')}
          </Button>
        </div>
      </div>
      <div className="flex items-center gap-6">
        <div className="grid size-44 shrink-0 place-items-center overflow-hidden rounded-control bg-surface-2 text-foreground-subtle">
          {qr.data ? (
            <img src={qr.data} alt={t('surveys.anamnese.result.qrAlt')} />
          ) : qr.isLoading ? (
            <Spinner />
          ) : (
            <UIcon name="qr-code" size={40} />
          )}
        </div>
        <div className="flex flex-col gap-3">
          {state === 'live' ? (
            <p className="text-foreground-muted">
              {t(qr.error ? 'surveys.anamnese.result.qrFailed' : 'surveys.anamnese.result.qrHint')}
            </p>
          ) : (
            <Badge variant="warning" className="self-start">
              {t(`surveys.publicLink.state.${state}`)}
            </Badge>
          )}
          <div className="flex gap-2">
            <Button
              variant="secondary"
              disabled={!qr.data}
              loading={saving.isBusy}
              onClick={() => saving.run(saveQr)}
            >
              <UIcon name="download" size={14} />
              {t('surveys.anamnese.result.saveQr')}
            </Button>
            <Button variant="ghost" onClick={() => openExternal(link.url)}>
              <UIcon name="external-link" size={14} />
              {t('surveys.anamnese.result.preview')}
            </Button>
          </div>
        </div>
      </div>
      <Button className="self-end" onClick={onDone}>
        {t('common.done')}
      </Button>
    </div>
  );
}
