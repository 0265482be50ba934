/*
 * Edits the ordered list of pictures and videos in the exercise form. An entry comes either from a
 * file, which is chosen, uploaded and then appended, or from an empty address row that the trainer
 * fills in. Uploaded entries have a `mediaId` and show a fixed type, while the others offer a type
 * select and an address field. Every edit is a function applied to the form's latest list, so an
 * upload that ends late adds to what was typed meanwhile. The upload flag lives in the parent, the
 * failure in this section.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState, Input, Select, UIcon } from '@/components/ui';
import { MoveButton } from '@/components/ui/move-button';
import { RemoveButton } from '@/components/ui/remove-button';
import { useAction } from '@/hooks/use-action';
import { ipc, unwrap } from '@/lib/ipc';
import type { ExerciseForm } from '../../hooks/use-exercise-form';
import type { FormMediaRef } from '../../lib/exercise-form';
import { IMAGE_EXTENSIONS } from '../../lib/thumbnails';
import { FormSection } from './form-section';

/**
 * Limits what the file dialog offers. The stored type is taken from the upload's answer, not from
 * the extension.
 */
const EXTENSIONS = [...IMAGE_EXTENSIONS, 'mp4', 'mov', 'webm'];
/**
 * `as const` gives the union of the three values, which the translation key and the type select
 * below rely on.
 */
const MEDIA_TYPES = ['youtube', 'video', 'image'] as const;

/** Null when the trainer cancels the dialog. */
async function chooseAndUpload(filterName: string): Promise<FormMediaRef | null> {
  // Its result is kept whole, since a cancelled dialog has to be told apart from a real failure
  // before unwrapping.
  const chosen = await ipc.chat.openFileDialog({
    filters: [{ name: filterName, extensions: EXTENSIONS }],
  });
  // Cancelling arrives as an unsuccessful result and is recognized only by this text. If the
  // wording changed, a cancel would be handled like any other failure.
  if (!chosen.success && chosen.error?.includes('No file selected')) return null;
  // The picked path is unwrapped first, so the upload starts only with a file in hand.
  const media = unwrap(await ipc.files.uploadViaServer(unwrap(chosen).filePath));
  // Whatever isn't reported as a video is stored as an image.
  const type = media.media_type === 'video' ? 'video' : 'image';
  // The key is the time in milliseconds and serves as the React key of the row. `thumbnailUrl` is
  // added only for a video that has one: spreading `false` or an empty value adds no property.
  return {
    key: Date.now(),
    type,
    url: media.url,
    mediaId: media.id,
    ...(type === 'video' && media.thumbnail_url && { thumbnailUrl: media.thumbnail_url }),
  };
}

/**
 * The flag is owned by the parent, which therefore knows about a running upload as well.
 */
interface MediaFieldsProps {
  form: ExerciseForm;
  isUploading: boolean;
  onUploadingChange: (isUploading: boolean) => void;
}

export function MediaFields({ form, isUploading, onUploadingChange }: MediaFieldsProps) {
  const { t } = useTranslation();
  // Key of the row added last by hand, so that only its address field takes the focus when it
  // mounts.
  const [addedKey, setAddedKey] = useState<number>();
  const media = form.values.mediaRefs;
  // What was typed during an upload must stay.
  const change = (apply: (before: FormMediaRef[]) => FormMediaRef[]) =>
    form.edit((before) => ({ ...before, mediaRefs: apply(before.mediaRefs) }));
  // Goes through `change` and so reads the list at the time of the append, not the one from the
  // render in which the upload began.
  const append = (medium: FormMediaRef) => change((before) => [...before, medium]);
  const [failure, setFailure] = useState<unknown>();
  const { run } = useAction(setFailure);

  const upload = () =>
    run(async () => {
      // Set before the dialog opens, so the button also shows as loading while the trainer is
      // still choosing.
      onUploadingChange(true);
      // Removes the message of an earlier attempt.
      setFailure(undefined);
      const chosen = chooseAndUpload(t('workouts.exerciseForm.media'));
      // `finally` resets the flag after success, cancel and failure alike, and still passes a
      // rejection on to `run`.
      const medium = await chosen.finally(() => onUploadingChange(false));
      // Null means cancelled, and the list stays as it was.
      if (medium) append(medium);
    });

  // The row starts with an empty address, to be filled in by the trainer.
  function addAddress() {
    // Read once, because the entry and `addedKey` must hold the same number for the focus to land.
    const key = Date.now();
    append({ key, type: 'youtube', url: '' });
    setAddedKey(key);
  }

  const typeOptions = MEDIA_TYPES.map((value) => ({
    value,
    label: t(`workouts.exerciseForm.mediaType.${value}`),
  }));
  return (
    <FormSection title={t('workouts.exerciseForm.media')}>
      {media.map((medium, index) => {
        // An entry without a label shows as an empty string, which keeps the input controlled from
        // the start.
        const { key, mediaId, type, url, label = '' } = medium;
        // `with` copies the list and replaces the one entry at this index; the other entries come
        // from the latest form values.
        const set = (part: Partial<FormMediaRef>) =>
          change((before) => before.with(index, { ...medium, ...part }));
        return (
          <div key={key} className="grid grid-cols-[112px_2fr_1fr_auto] items-start gap-2">
            {mediaId ? (
              <p className="col-span-2 flex h-8 items-center gap-2 text-foreground-muted">
                <UIcon name={type === 'video' ? 'file-video' : 'file-image'} />
                {t(`workouts.exerciseForm.mediaType.${type}`)} ·{' '}
                {t('workouts.exerciseForm.uploaded')}
              </p>
            ) : (
              <>
                <Select
                  aria-label={t('common.type')}
                  options={typeOptions}
                  value={type}
                  onChange={({ target }) => {
                    // The event gives a plain string. Looking it up in the list narrows it to the
                    // union without a cast, and an unknown value changes nothing.
                    const chosen = MEDIA_TYPES.find((each) => each === target.value);
                    if (chosen) set({ type: chosen });
                  }}
                />
                <Input
                  aria-label={t('workouts.exerciseForm.address')}
                  placeholder="https://"
                  autoFocus={key === addedKey}
                  error={form.errorAt('mediaRefs', index, 'url')}
                  value={url}
                  onChange={({ target }) => set({ url: target.value })}
                />
              </>
            )}
            <Input
              aria-label={t('workouts.exerciseForm.mediaLabel')}
              placeholder={t('workouts.exerciseForm.mediaLabel')}
              error={form.errorAt('mediaRefs', index, 'label')}
              value={label}
              onChange={({ target }) => set({ label: target.value })}
            />
            <div className="flex h-8 items-center">
              <MoveButton
                direction="up"
                label={t('common.moveUp')}
                isPossible={index > 0}
                onMove={() =>
                  change((before) => before.toSpliced(index, 1).toSpliced(index - 1, 0, medium))
                }
              />
              <RemoveButton
                icon="trash"
                label={t('common.remove')}
                onClick={() => change((before) => before.toSpliced(index, 1))}
              />
            </div>
          </div>
        );
      })}
      {failure !== undefined && <ErrorState variant="compact" error={failure} />}
      <div className="flex gap-2">
        <Button type="button" variant="secondary" size="sm" loading={isUploading} onClick={upload}>
          {t('workouts.exerciseForm.upload')}
        </Button>
        <Button type="button" variant="ghost" size="sm" onClick={addAddress}>
          {t('workouts.exerciseForm.addAddress')}
        </Button>
      </div>
    </FormSection>
  );
}
