/*
 * Lays out the form for creating or editing a client group, with its names, default trainer,
 * colour, picture and features. The values, the change function, the picture actions and the
 * submit all belong to useGroupForm; the components here only display them and pass changes on.
 * InlineForm supplies the frame and the buttons. The picture part gets the whole form object,
 * since it needs both the chosen file and the stored image.
 */
import { useTranslation } from 'react-i18next';
import { ColorChoice } from '@/components/color-choice';
import { Button, Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { CLIENT_FEATURE_DEFINITIONS, clientFeatureLabelKey } from '@/lib/client-features';
import { withNamedPeople } from '@/lib/person-options';
import { useCoaches } from '../hooks/use-coaches';
import { type GroupFormState, useGroupForm } from '../hooks/use-group-form';
import type { ClientGroup } from '../lib/client-groups';
import { GroupEmblem } from './group-emblem';
import { InlineForm } from './inline-form';

/** Edits a group, or without one creates it. */
export function GroupForm({
  group,
  onClose,
}: {
  /**
   * Undefined means a new group; it also switches the heading and the submit label.
   */
  group: ClientGroup | undefined;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  // The hook gets onClose as well, so closing isn't only up to the cancel button.
  const form = useGroupForm(group, onClose);
  // Takes just the fields that change. Nested feature_settings are therefore copied in full with
  // one key replaced, or the other switches would be lost. A feature without an entry counts as
  // on, so a new group starts with those boxes ticked. The empty choice for the trainer is turned
  // into null and isn't stored as an empty string.
  const { values, change } = form;
  const nameOf = useColleagueNameResolver();
  // The chosen trainer's id is handed in with the options so that the select can still name
  // someone who is no longer among the coaches.
  const coaches = withNamedPeople(useCoaches().options, [values.default_trainer_id], nameOf);
  return (
    <InlineForm
      title={
        group
          ? t('admin.clientGroups.editHeading', { name: group.name })
          : t('admin.clientGroups.new')
      }
      submitLabel={t(group ? 'admin.clientGroups.saveChanges' : 'admin.clientGroups.create')}
      busy={form.isBusy}
      onSubmit={form.onSubmit}
      onCancel={onClose}
    >
      <div className="grid grid-cols-[2fr_1fr_2fr] gap-4">
        <Input label={t('admin.clientGroups.form.name')} {...form.field('name')} />
        <Input label={t('admin.clientGroups.form.abbreviation')} {...form.field('abbreviation')} />
        <Select
          label={t('admin.clientGroups.form.defaultTrainer')}
          value={values.default_trainer_id ?? ''}
          onChange={(event) => change({ default_trainer_id: event.target.value || null })}
          options={[{ value: '', label: t('admin.contractsList.noTrainer') }, ...coaches]}
        />
      </div>
      <Textarea label={t('common.description')} {...form.field('description')} />
      <ColorChoice
        label={t('admin.clientGroups.form.color')}
        value={values.color}
        onChange={(color) => change({ color })}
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
              checked={values.feature_settings[key] ?? true}
              onChange={(event) =>
                change({
                  feature_settings: { ...values.feature_settings, [key]: event.target.checked },
                })
              }
            />
          ))}
        </div>
        <p className="text-foreground-muted">{t('clients.featureSettings.intro')}</p>
      </fieldset>
    </InlineForm>
  );
}

/**
 * Lets the user pick or remove the group's picture; both buttons are locked while the form is
 * busy.
 */
function ImageChoice({ form }: { form: GroupFormState }) {
  const { t } = useTranslation();
  // The image the group already has, as opposed to imagePath, the file just picked. Either one is
  // enough for the remove button to appear.
  const { storedImage, isBusy } = form;
  // A picked file isn't previewed: the emblem gets null and shows the colour, and the file's name
  // stands beside it. The name is cut at either kind of slash, so 'C:\pics\team.png' and
  // '/pics/team.png' both give 'team.png'.
  const { color, imagePath } = form.values;
  return (
    <div className="flex items-center gap-3">
      <GroupEmblem imageUrl={imagePath ? null : storedImage} color={color} />
      <Button
        type="button"
        variant="secondary"
        size="sm"
        disabled={isBusy}
        onClick={form.chooseImage}
      >
        {t('admin.clientGroups.form.chooseImage')}
      </Button>
      {imagePath && (
        <span className="truncate text-foreground-muted">{imagePath.split(/[\\/]/).at(-1)}</span>
      )}
      {(imagePath || storedImage) && (
        <Button
          type="button"
          variant="ghost"
          size="sm"
          disabled={isBusy}
          onClick={form.removeImage}
        >
          {t('admin.clientGroups.form.removeImage')}
        </Button>
      )}
    </div>
  );
}
