/*
 * Shows one person's profile details as two independent parts: a picture row that stores a new
 * file as soon as it is picked, and a text form that is saved on submit. The text fields take
 * their value, error and change handler from the form hook. The avatar reads the passed profile
 * instead, so a name being typed doesn't alter it before the save has updated that profile.
 */
import { displayNameOf } from '@shared/people/display-name';
import type { Person } from '@shared/people/person';
import { useTranslation } from 'react-i18next';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { Avatar, Button, Input, Textarea } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { useProfileForm } from '../hooks/use-profile-form';
import { changePicture } from '../lib/change-picture';

export function ProfileForm({ profile }: { profile: Person }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'settings.profile' });
  const form = useProfileForm(profile);
  // Kept apart from the form's saving state, so a slow upload doesn't block the save button. No
  // error handler is needed here, as `changePicture` reports its own failures.
  const picture = useAction();
  return (
    <SettingsGroup title={t('details')}>
      <SettingsRow label={t('picture')} description={t('pictureHint')}>
        <div className="flex items-center gap-3">
          <Avatar src={profile.avatar_url} name={displayNameOf(profile)} size="lg" />
          <Button
            variant="secondary"
            loading={picture.isBusy}
            onClick={() => picture.run(changePicture)}
          >
            {t('changePicture')}
          </Button>
        </div>
      </SettingsRow>
      <form noValidate onSubmit={form.onSubmit} className="mt-3 grid grid-cols-2 gap-4">
        <Input label={t('firstName')} {...form.field('first_name')} />
        <Input label={t('lastName')} {...form.field('last_name')} />
        <Input label={t('email')} type="email" {...form.field('email')} />
        <Input label={t('phone')} type="tel" {...form.field('phone')} />
        <div className="col-span-full">
          <Textarea label={t('bio')} rows={3} {...form.field('bio')} />
        </div>
        <Button
          type="submit"
          disabled={!form.isDirty}
          loading={form.isSaving}
          className="col-span-full justify-self-end"
        >
          {t('save')}
        </Button>
      </form>
    </SettingsGroup>
  );
}
