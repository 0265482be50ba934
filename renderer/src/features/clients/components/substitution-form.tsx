/*
 * Lets a user enter a substitution: who is absent, who covers, the first and last day, and an
 * optional reason and notes. The draft form hook holds the values and is given the checks and the
 * save, which creates a `trainerSubstitutions` record. Both a successful creation and discarding
 * the draft end in `onClose`.
 */
import { isDayKey } from '@shared/days/civil-day';
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select, Textarea } from '@/components/ui';
import { useManagerAssignments } from '@/features/admin/hooks/use-members';
import { useLocalToday } from '@/hooks/use-client-day';
import { useCompanyId } from '@/hooks/use-company-id';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useEditorFocus } from '@/hooks/use-editor-focus';
import { useEntityCreate } from '@/hooks/use-entity';
import { substitutionPeriod } from '@/lib/substitutions';
import { useCoachOptions } from '../hooks/use-coach-options';

export function SubstitutionForm({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'clients.substitutions' });
  const form = useRef<HTMLFormElement>(null);
  useEditorFocus(form);
  const coaches = useCoachOptions();
  // Closing hangs on success, so a failed save leaves the form and its values in place.
  const create = useEntityCreate('trainerSubstitutions', { onSuccess: onClose });
  const today = useLocalToday();
  const { data: assignments } = useManagerAssignments(useCompanyId());
  // Each check yields a message, or false if the field is fine. The days are compared as strings,
  // which works because day keys sort by date: from 2027-03-05 to 2027-03-01 is refused, while a
  // single day with both ends equal passes.
  const { field, values, onSubmit, isSaving } = useDraftForm({
    initial: { absent: '', substitute: '', from: today, to: '', reason: '', notes: '' },
    validate: ({ absent, substitute, from, to }) => ({
      absent: !absent && t('personRequired'),
      substitute: substitute ? substitute === absent && t('samePerson') : t('personRequired'),
      from: !isDayKey(from) && t('dayRequired'),
      to: isDayKey(to) ? to < from && t('endBeforeStart') : t('dayRequired'),
    }),
    // Reason and notes that are blank after trimming are stored as null. The status is written as
    // active even if the first day is still ahead.
    save: ({ absent, substitute, from, to, reason, notes }) =>
      create.mutateAsync({
        absent_trainer_id: absent,
        substitute_trainer_id: substitute,
        status: 'active',
        ...substitutionPeriod(from, to),
        reason: reason.trim() || null,
        notes: notes.trim() || null,
      }),
    discard: onClose,
  });
  // Only adds a hint below the absent person and doesn't prevent saving. Until the assignments
  // have loaded there is no hint.
  const leadsTeam = assignments?.some(({ manager_id }) => manager_id === values.absent);
  // `noValidate` turns off the browser's own checks, which would otherwise stop the submit before
  // `validate` could show its messages.
  return (
    <form ref={form} noValidate onSubmit={onSubmit} className="grid grid-cols-2 gap-4">
      <Select
        label={t('absentLabel')}
        placeholder={t('choose')}
        options={coaches}
        hint={leadsTeam ? t('withoutTeam') : undefined}
        {...field('absent')}
      />
      <Select
        label={t('substituteLabel')}
        placeholder={t('choose')}
        options={coaches}
        {...field('substitute')}
      />
      <Input type="date" label={t('firstDay')} {...field('from')} />
      <Input type="date" label={t('lastDay')} {...field('to')} />
      <div className="col-span-full grid gap-4">
        <Input label={t('reason')} maxLength={200} {...field('reason')} />
        <Textarea label={t('notes')} {...field('notes')} />
      </div>
      <FormButtons isSaving={isSaving} onCancel={onClose} />
    </form>
  );
}
