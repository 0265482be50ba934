/*
 * Sets the thumbnail of an exercise from a picture file or from a frame of its video. Both ways
 * run through useSetThumbnail, whose single running value names the active one and so drives the
 * spinners and the lock on the dialog. Its error is shown below both of them. The current picture
 * stands beside the upload button for comparison.
 */
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { useTranslation } from 'react-i18next';
import { Button, Dialog, ErrorState, UIcon } from '@/components/ui';
import { useExerciseAuthor } from '../../hooks/use-exercise-author';
import { useSetThumbnail } from '../../hooks/use-set-thumbnail';
import { exerciseVideoRef } from '../../lib/thumbnails';
import { FramePicker } from './frame-picker';
import { MediaThumbnail } from './media-thumbnail';

export interface ExerciseThumbnailDialogProps {
  exercise: ExerciseListItem;
  /** Shown where the exercise lists no media of its own. */
  linkedMediaId: string | undefined;
  onClose: () => void;
}

export function ExerciseThumbnailDialog({
  exercise,
  linkedMediaId,
  onClose,
}: ExerciseThumbnailDialogProps) {
  const { t, i18n } = useTranslation();
  // Running is undefined when idle, otherwise 'file' or 'frame'. The hook gets onClose too, so
  // closing is not left to the dialog's own controls.
  const { running, error, fromFile, fromFrame } = useSetThumbnail(exercise.id, onClose);
  const { mediaCategory } = useExerciseAuthor(exercise);
  // Without a video the frame picker is left out, and the dialog takes the standard size instead
  // of the wide one.
  const video = exerciseVideoRef(exercise);
  // While either way runs, the dialog can't be dismissed and both buttons are disabled, so a
  // second run can't be started from here.
  const isBusy = running !== undefined;
  return (
    <Dialog
      open
      size={video ? 'wide' : 'standard'}
      title={t('workouts.library.thumbnail.title')}
      description={exerciseDisplayName(exercise, i18n.language)}
      onClose={onClose}
      dismissable={!isBusy}
      hideClose={isBusy}
    >
      <div className="flex flex-col gap-4">
        <div className="flex items-center gap-3">
          <MediaThumbnail exercise={exercise} entityMediaUrl={linkedMediaId} />
          <Button
            type="button"
            variant="secondary"
            loading={running === 'file'}
            disabled={isBusy}
            onClick={fromFile}
          >
            <UIcon name="image" />
            {t('workouts.library.thumbnail.upload')}
          </Button>
        </div>
        {video && (
          <FramePicker
            video={video}
            category={mediaCategory}
            busy={running === 'frame'}
            disabled={isBusy}
            onCapture={fromFrame}
          />
        )}
        {error && <ErrorState variant="compact" message={error} />}
      </div>
    </Dialog>
  );
}
