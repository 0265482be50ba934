import { useTranslation } from 'react-i18next';
import { ColorChoice } from '@/components/color-choice';
import { Button, Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { CLIENT_FEATURE_DEFINITIONS, clientFeatureLabelKey } from '@/lib/client-features';
import { useCoaches } from '../hooks/use-coaches';
import { type GroupFormState, useGroupForm } from '../hooks/use-group-form';
import { type ClientGroup, MAX_GROUP_NAME_LENGTH } from '../lib/client-groups';
import { GroupEmblem } from './group-emblem';
import { InlineForm } from './inline-form';

/** Edits a group, or without one creates it. */
export function GroupForm({
  group,
  onClose,
}: {
  group: ClientGroup | undefined;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const form = useGroupForm(group, onClose);
  const { input, edit, nameProblem } = form;
  const { options } = useCoaches();
  return (
    <InlineForm
      title={
        group
          ? t('admin.clientGroups.editHeading', { name: group.name })
          : t('admin.clientGroups.new')
      }
      draft={{ ...input, image: form.imagePath }}
      submitLabel={t(group ? 'admin.clientGroups.saveChanges' : 'admin.clientGroups.create')}
      busy={form.busy}
      onSubmit={form.submit}
      onCancel={onClose}
    >
      <div className="grid grid-cols-[2fr_1fr_2fr] gap-4">
        <Input
          label={t('admin.clientGroups.form.name')}
          value={input.name}
          error={
            nameProblem
              ? t(`admin.clientGroups.form.${nameProblem}`, { max: MAX_GROUP_NAME_LENGTH })
              : undefined
          }
          onChange={(event) => edit({ name: event.target.value })}
        />
        <Input
          label={t('admin.clientGroups.form.abbreviation')}
          value={input.abbreviation}
          onChange={(event) => edit({ abbreviation: event.target.value })}
        />
        <Select
          label={t('admin.clientGroups.form.defaultTrainer')}
          value={input.default_trainer_id ?? ''}
          onChange={(event) => edit({ default_trainer_id: event.target.value || null })}
          options={[{ value: '', label: t('admin.contractsList.noTrainer') }, ...options]}
        />
      </div>
      <Textarea
        label={t('admin.clientGroups.form.description')}
        value={input.description}
        onChange={(event) => edit({ description: event.target.value })}
      />
      <ColorChoice
        label={t('admin.clientGroups.form.color')}
        value={input.color}
        onChange={(color) => edit({ color })}
      />
      <ImageChoice form={form} />
      <fieldset>
        <legend className="mb-1 font-medium">{t('admin.clientGroups.form.features')}</legend>
        <div className="grid grid-cols-3 gap-x-4">
          {CLIENT_FEATURE_DEFINITIONS.map(({ key }) => (
            <Checkbox
              key={key}
              className="min-h-7"
              label={t(clientFeatureLabelKey(key))}
              checked={input.feature_settings[key] ?? true}
              onChange={(event) =>
                edit({
                  feature_settings: { ...input.feature_settings, [key]: event.target.checked },
                })
              }
            />
          ))}
        </div>
      </fieldset>
    </InlineForm>
  );
}

function ImageChoice({ form }: { form: GroupFormState }) {
  const { t } = useTranslation();
  const { input, imagePath, storedImage, busy } = form;
  return (
    <div className="flex items-center gap-3">
      <GroupEmblem imageUrl={imagePath ? null : storedImage} color={input.color} />
      <Button
        type="button"
        variant="secondary"
        size="sm"
        disabled={busy}
        onClick={form.chooseImage}
      >
        {t('admin.clientGroups.form.chooseImage')}
      </Button>
      {imagePath && (
        <span className="truncate text-foreground-muted">{imagePath.split(/[\\/]/).at(-1)}</span>
      )}
      {(imagePath || storedImage) && (
        <Button type="button" variant="ghost" size="sm" disabled={busy} onClick={form.removeImage}>
          {t('admin.clientGroups.form.removeImage')}
        </Button>
      )}
    </div>
  );
}
