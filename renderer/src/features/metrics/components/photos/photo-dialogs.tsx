/*
 * Shows photos at preview size, either one at a time with stepping or a pair side by side. Nothing
 * here holds the position: buttons and arrow keys report the wanted index through onStep, and the
 * parent renders again with the new one.
 */
import type { ClientPhoto } from '@shared/bridge/members/client-media';
import { use } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Dialog } from '@/components/ui';
import { ClientZoneContext } from '@/hooks/use-client-day';
import { useKeyboard } from '@/hooks/use-keyboard';
import { formatMonthYear } from '@/lib/format';
import { PhotoDetails } from './photo-details';
import { PhotoImage } from './photo-image';

interface PhotoDialogProps {
  /** Newest first. */
  photos: readonly ClientPhoto[];
  scope: string;
  onClose: () => void;
}

/**
 * The key remounts the image when the viewer steps on, so a failed display of one photo does not
 * mark the next as broken.
 */
const LargePhoto = ({ photo, scope }: { photo: ClientPhoto; scope: string }) => (
  <div className="flex min-w-0 flex-col gap-2">
    <PhotoImage key={photo.id} photo={photo} size="preview" scope={scope} />
    <PhotoDetails photo={photo} />
  </div>
);

interface StepButtonsProps {
  index: number;
  count: number;
  /**
   * Receives the target index, not a direction.
   */
  onStep: (index: number) => void;
}

/**
 * The index counts from 0 and is displayed from 1: index 11 of 14 reads "12 / 14". The gallery
 * uses these buttons for its pages as well.
 */
export function StepButtons({ index, count, onStep }: StepButtonsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex items-center justify-end gap-2">
      <Button variant="ghost" size="sm" disabled={index === 0} onClick={() => onStep(index - 1)}>
        {t('clients.media.previous')}
      </Button>
      <span className="figures text-2xs text-foreground-muted">
        {index + 1} / {count}
      </span>
      <Button
        variant="ghost"
        size="sm"
        disabled={index + 1 >= count}
        onClick={() => onStep(index + 1)}
      >
        {t('clients.media.next')}
      </Button>
    </div>
  );
}

export function PhotoViewer(props: PhotoDialogProps & Omit<StepButtonsProps, 'count'>) {
  const { photos, index, scope, onStep, onClose } = props;
  const photo = photos[index];
  const timeZone = use(ClientZoneContext);
  // The same bounds as on the buttons; without them, an arrow key at either end would ask for
  // index -1 or one past the last photo.
  useKeyboard('arrowleft', () => onStep(index - 1), { enabled: index > 0 });
  useKeyboard('arrowright', () => onStep(index + 1), { enabled: index + 1 < photos.length });
  // An index outside the list, such as -1, renders nothing. The check has to follow the hooks
  // above.
  if (!photo) return null;
  return (
    <Dialog
      open
      size="wide"
      title={formatMonthYear(photo.captured_at, undefined, timeZone)}
      onClose={onClose}
      footer={<StepButtons index={index} count={photos.length} onStep={onStep} />}
    >
      <LargePhoto photo={photo} scope={scope} />
    </Dialog>
  );
}

/**
 * Reverses the newest-first list so that the older photo stands on the left. toReversed makes a
 * copy and leaves the caller's array as it was.
 */
export function PhotoComparison({ photos, scope, onClose }: PhotoDialogProps) {
  const { t } = useTranslation();
  return (
    <Dialog open size="large" title={t('clients.media.compareTitle')} onClose={onClose}>
      <div className="grid grid-cols-2 gap-4">
        {photos.toReversed().map((photo) => (
          <LargePhoto key={photo.id} photo={photo} scope={scope} />
        ))}
      </div>
    </Dialog>
  );
}
