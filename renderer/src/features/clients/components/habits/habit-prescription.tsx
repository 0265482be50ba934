/*
 * Prescribes a habit to one client, either from a stored template or from a form filled in from
 * scratch. Both ways receive the same recipient, built once from client, contract, time zone and
 * chosen phase, and both report the new habit through onDone, which shows a success message and
 * closes the section. Each way checks the habit's shape before it writes: the template way throws
 * what is wrong into its action runner, the form way shows it with the fields.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Button } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { Segments } from '@/components/ui/segments';
import { HabitFields } from '@/features/habits/components/habit-fields';
import {
  usePrescribeHabitFromScratch,
  usePrescribeHabitFromTemplate,
} from '@/features/habits/hooks/use-habit-writes';
import { useHabitTemplates } from '@/features/habits/hooks/use-habits';
import { validateHabitShape } from '@/features/habits/lib/habit-form';
import { habitDisplayName, habitScheduleLabel } from '@/features/habits/lib/habit-labels';
import type { Recipient } from '@/features/habits/lib/habit-payloads';
import {
  type HabitRow,
  makeBlankTemplate,
  toHabitTemplateForm,
} from '@/features/habits/lib/habit-records';
import { PhasePicker } from '@/features/phases/components/phase-picker';
import { useAction } from '@/hooks/use-action';
import { useClientDay, useClientTimezone } from '@/hooks/use-client-day';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useEditorFocus } from '@/hooks/use-editor-focus';
import { showErrorToast, showSuccessToast } from '@/lib/feedback';
import { WordedError } from '@/lib/friendly-error';
import { ipc, unwrap } from '@/lib/ipc';
import { TemplateRows } from '../template-rows';

interface HabitPrescriptionProps {
  clientId: string;
  contractId: string | null;
  onClose: () => void;
}

interface WayProps {
  /**
   * A tuple that is spread into the prescribing calls, so its order matters as much as its
   * content.
   */
  recipient: Recipient;
  /**
   * Called only after the write has succeeded, with the row that it returned.
   */
  onDone: (habit: HabitRow) => void;
}

export function HabitPrescription({ clientId, contractId, onClose }: HabitPrescriptionProps) {
  const { t } = useTranslation();
  const section = useRef<HTMLElement>(null);
  useEditorFocus(section);
  const [way, setWay] = useState<'template' | 'scratch'>('template');
  const [phaseId, setPhaseId] = useState<string | null>(null);
  // FromScratch reads the client id from index 0, and both ways spread the whole tuple after their
  // first argument. The phase is null until one is picked. It is kept here, above both ways, so
  // the choice survives a switch between them.
  const recipient: Recipient = [clientId, contractId, useClientTimezone(clientId), phaseId];
  function onDone(habit: HabitRow): void {
    showSuccessToast(t('clients.habits.prescribed', { name: habitDisplayName(t, habit) }));
    onClose();
  }
  return (
    <section
      ref={section}
      aria-label={t('clients.habits.prescribe')}
      className="flex flex-col gap-4 py-2"
    >
      <div className="flex items-center justify-between">
        <Segments
          aria-label={t('clients.habits.prescribe')}
          value={way}
          onChange={setWay}
          options={(['template', 'scratch'] as const).map((value) => ({
            value,
            label: t(`clients.habits.from.${value}`),
          }))}
        />
        <GlyphButton icon="close" label={t('common.close')} onClick={onClose} />
      </div>
      <PhasePicker ownerProfileId={clientId} value={phaseId} onChange={setPhaseId} />
      {way === 'template' && <FromTemplate recipient={recipient} onDone={onDone} />}
      {/* Hidden, not unmounted: a look at the templates keeps what was typed. */}
      <div hidden={way !== 'scratch'}>
        <FromScratch recipient={recipient} onDone={onDone} onCancel={onClose} />
      </div>
    </section>
  );
}

/**
 * Unlike the form, this is unmounted while the other way is shown, so its search text starts
 * afresh on return.
 */
function FromTemplate({ recipient, onDone }: WayProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  // Trimmed for the query only: spaces around the term don't start another search, and the input
  // keeps what was typed.
  const read = useHabitTemplates(search.trim(), { followNavigation: false });
  const { prescribeFromTemplate } = usePrescribeHabitFromTemplate();
  // One busy flag serves all rows, so while one template is being prescribed, the buttons of the
  // others are disabled too.
  const { run, isBusy } = useAction();
  async function prescribe(id: string): Promise<void> {
    // Reads the whole template by its id, then holds it to the same rules as the form. A missing
    // or incomplete template throws before the write, so nothing is prescribed and onDone isn't
    // reached.
    const template = unwrap(await ipc.entity('companyHabitTemplates').get(id));
    if (!template) throw new Error('Template not found');
    const problem = validateHabitShape(toHabitTemplateForm(template));
    if (problem)
      throw new WordedError(t('clients.habits.incompleteTemplate', { problem: t(problem) }));
    onDone(await prescribeFromTemplate(template, ...recipient));
  }
  return (
    <TemplateRows
      search={search}
      onSearch={setSearch}
      read={read}
      describe={(item) => habitScheduleLabel(item, t)}
      action={({ id }) => (
        <Button
          variant="secondary"
          size="sm"
          disabled={isBusy}
          onClick={() => run(() => prescribe(id))}
        >
          {t('clients.habits.prescribeThis')}
        </Button>
      )}
    />
  );
}

function FromScratch({ recipient, onDone, onCancel }: WayProps & { onCancel: () => void }) {
  const { t } = useTranslation();
  const { today } = useClientDay(recipient[0]);
  const { prescribeFromScratch } = usePrescribeHabitFromScratch();
  const { values, change, field, onSubmit, isSaving } = useDraftForm({
    initial: makeBlankTemplate(''),
    validate(form) {
      // The check yields one problem for the whole habit, or none. It is filed under `name`,
      // whichever field it concerns.
      const problem = validateHabitShape(form);
      return { name: problem ? t(problem) : undefined };
    },
    save: (form) =>
      prescribeFromScratch(form, ...recipient).then(onDone, (error) => {
        // Shows the failure, then throws it again so that the save is rejected as well; swallowing
        // it would make a failed write look like a finished one. As the second argument of `then`,
        // this handler covers the write but not an error thrown in onDone.
        showErrorToast(error);
        throw error;
      }),
    discard: onCancel,
  });
  // The error under `name` only signals that validation has failed. The problem is worked out
  // again from the current values, because HabitFields takes the problem itself and not its
  // translated text.
  const problem = field('name').error ? validateHabitShape(values) : null;
  return (
    <form noValidate onSubmit={onSubmit} className="flex flex-col gap-6">
      <HabitFields form={values} problem={problem} onChange={change} firstDay={today} />
      <FormButtons
        submitLabel={t('clients.habits.prescribeThis')}
        isSaving={isSaving}
        onCancel={onCancel}
      />
    </form>
  );
}
