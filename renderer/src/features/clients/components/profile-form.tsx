/*
 * Edits a client's profile as a draft that is validated and saved as a set of changes. Stored
 * values are first converted to the units that the user types in, and the same units are used for
 * limits, validation and the way back. The shared layout decides which fields appear, and this
 * form picks a text area, a select or an input for each.
 */
import type { Profile } from '@shared/people/person';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, type InputProps, Select, Textarea } from '@/components/ui';
import type { BodyAccess } from '@/features/metrics/hooks/use-body-access';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useEntityUpdate } from '@/hooks/use-entity';
import { useTypedUnits } from '@/hooks/use-unit-system';
import {
  bodyRange,
  bodyScale,
  choiceLabel,
  hasChoices,
  PROFILE_CHOICES,
  type ProfileColumn,
  profileChanges,
  profileErrors,
  profileValues,
} from '../lib/profile-form';
import { ProfileFields } from './profile-fields';

/** A colleague's number says nothing under another name. */
const EMERGENCY = [
  'emergency_contact_name',
  'emergency_contact_phone',
  'emergency_contact_relationship',
] as const;

interface ProfileFormProps {
  profile: Profile;
  bodyAccess: BodyAccess;
  onClose: () => void;
}

export function ProfileForm({ profile, bodyAccess, onClose }: ProfileFormProps) {
  const { t } = useTranslation();
  const units = useTypedUnits();
  const update = useEntityUpdate('profiles');
  // The profile as form values in the typed units. It is both the draft's starting point and what
  // validation gets for comparison.
  const stored = profileValues(profile, units);
  const { field, onSubmit, isSaving } = useDraftForm({
    initial: stored,
    shared: ['email', 'phone', 'bio', 'address_street', ...EMERGENCY],
    joined: EMERGENCY,
    validate: (values) => profileErrors(t, values, units, stored),
    async save(values, initial) {
      // Changes are measured against the draft's initial values, and the last argument tells
      // whether body data may be included. If nothing changed, no request is sent and the form
      // just closes. A failed update rejects before onClose, so the form stays open.
      const updates = profileChanges(values, initial, units, bodyAccess === 'granted');
      if (Object.keys(updates).length > 0) await update.mutateAsync({ id: profile.id, updates });
      onClose();
    },
    discard: onClose,
  });
  // The upper limit and the unit label both follow the typed units. The step 'any' allows
  // decimals, which a number input would otherwise mark as invalid.
  const body = (column: 'height_cm' | 'weight_kg'): InputProps => ({
    type: 'number',
    step: 'any',
    max: bodyRange(column, units).max,
    unit: bodyScale(column, units).label,
  });
  const special: Partial<Record<ProfileColumn, InputProps>> = {
    first_name: { autoFocus: true },
    email: { type: 'email' },
    date_of_birth: { type: 'date' },
    height_cm: body('height_cm'),
    weight_kg: body('weight_kg'),
  };
  // The stored value is added so that one outside the known choices can still be shown and kept.
  // With choices a and b and a stored c, the options are empty, a, b and c. The Set removes the
  // duplicate when the stored value is a known choice or is missing.
  const choicesOf = (column: keyof typeof PROFILE_CHOICES) =>
    [...new Set(['', ...PROFILE_CHOICES[column], profile[column] ?? ''])].map((value) => ({
      value,
      label: choiceLabel(t, column, value) || '—',
    }));
  return (
    <form noValidate onSubmit={onSubmit} className="flex flex-col gap-6">
      <ProfileFields bodyAccess={bodyAccess}>
        {(column, label) => {
          if (column === 'bio') return <Textarea label={label} {...field(column)} />;
          if (hasChoices(column))
            return <Select label={label} options={choicesOf(column)} {...field(column)} />;
          // The draft's field props are spread last, so they win over the special ones if both set
          // the same prop.
          return <Input label={label} {...special[column]} {...field(column)} />;
        }}
      </ProfileFields>
      <FormButtons isSaving={isSaving} onCancel={onClose} />
    </form>
  );
}
