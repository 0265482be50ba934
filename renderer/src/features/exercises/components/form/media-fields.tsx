import { useRef, useState } from 'react';
import { useFieldArray, useFormContext } from 'react-hook-form';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState, Input, Select, UIcon } from '@/components/ui';
import { MoveButton } from '@/components/ui/move-button';
import { RemoveButton } from '@/components/ui/remove-button';
import { ipc, unwrap } from '@/lib/ipc';
import type { ExerciseFormData, FormMediaRef } from '../../lib/exercise-form';
import { IMAGE_EXTENSIONS } from '../../lib/thumbnails';
import { FormSection } from './form-section';

const EXTENSIONS = [...IMAGE_EXTENSIONS, 'mp4', 'mov', 'webm'];
const MEDIA_TYPES = ['youtube', 'video', 'image'] as const;

/** Null when the trainer cancels the dialog. */
async function chooseAndUpload(filterName: string): Promise<FormMediaRef | null> {
  const chosen = await ipc.chat.openFileDialog({
    filters: [{ name: filterName, extensions: EXTENSIONS }],
  });
  if (!chosen.success && chosen.error?.includes('No file selected')) return null;
  const media = unwrap(await ipc.files.uploadViaServer(unwrap(chosen).filePath));
  const type = media.media_type === 'video' ? 'video' : 'image';
  return {
    type,
    url: media.url,
    mediaId: media.id,
    ...(type === 'video' && media.thumbnail_url && { thumbnailUrl: media.thumbnail_url }),
  };
}

interface MediaFieldsProps {
  isUploading: boolean;
  onUploadingChange: (isUploading: boolean) => void;
}

export function MediaFields({ isUploading, onUploadingChange }: MediaFieldsProps) {
  const { t } = useTranslation();
  const {
    register,
    control,
    formState: { errors },
  } = useFormContext<ExerciseFormData>();
  const { fields, append, remove, swap } = useFieldArray({ control, name: 'mediaRefs' });
  const [failure, setFailure] = useState<unknown>();
  const isLocked = useRef(false);

  async function upload() {
    if (isLocked.current) return;
    isLocked.current = true;
    onUploadingChange(true);
    setFailure(undefined);
    const medium = await chooseAndUpload(t('workouts.exerciseForm.media')).catch(setFailure);
    if (medium) append(medium, { shouldFocus: false });
    isLocked.current = false;
    onUploadingChange(false);
  }

  const typeOptions = MEDIA_TYPES.map((value) => ({
    value,
    label: t(`workouts.exerciseForm.mediaType.${value}`),
  }));
  return (
    <FormSection title={t('workouts.exerciseForm.media')}>
      {fields.map(({ id, mediaId, type }, index) => (
        <div key={id} className="grid grid-cols-[112px_2fr_1fr_auto] items-start gap-2">
          {mediaId ? (
            <p className="col-span-2 flex h-8 items-center gap-2 text-foreground-muted">
              <UIcon name={type === 'video' ? 'file-video' : 'file-image'} />
              {t(`workouts.exerciseForm.mediaType.${type}`)} · {t('workouts.exerciseForm.uploaded')}
            </p>
          ) : (
            <>
              <Select
                aria-label={t('workouts.exerciseForm.mediaKind')}
                options={typeOptions}
                {...register(`mediaRefs.${index}.type`)}
              />
              <Input
                aria-label={t('workouts.exerciseForm.address')}
                placeholder="https://"
                error={errors.mediaRefs?.[index]?.url?.message}
                {...register(`mediaRefs.${index}.url`)}
              />
            </>
          )}
          <Input
            aria-label={t('workouts.exerciseForm.mediaLabel')}
            placeholder={t('workouts.exerciseForm.mediaLabel')}
            error={errors.mediaRefs?.[index]?.label?.message}
            {...register(`mediaRefs.${index}.label`)}
          />
          <div className="flex h-8 items-center">
            <MoveButton
              direction="up"
              label={t('workouts.exerciseForm.moveUp')}
              isPossible={index > 0}
              onMove={() => swap(index, index - 1)}
            />
            <RemoveButton icon="trash" label={t('common.remove')} onClick={() => remove(index)} />
          </div>
        </div>
      ))}
      {failure !== undefined && <ErrorState variant="compact" error={failure} />}
      <div className="flex gap-2">
        <Button type="button" variant="secondary" size="sm" loading={isUploading} onClick={upload}>
          {t('workouts.exerciseForm.upload')}
        </Button>
        <Button
          type="button"
          variant="ghost"
          size="sm"
          onClick={() =>
            append({ type: 'youtube', url: '' }, { focusName: `mediaRefs.${fields.length}.url` })
          }
        >
          {t('workouts.exerciseForm.addAddress')}
        </Button>
      </div>
    </FormSection>
  );
}
