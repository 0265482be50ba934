/*
 * Asks for a recipient, a start date and reference values, and assigns a program to the chosen
 * contract. The recipient comes first: the contract, the proposed start, the earlier assignments
 * and the typed values all follow from the client or contract chosen. Confirming goes through the
 * command hook, which supplies the operation id and can report that the assignment was only
 * queued. The dialog closes after success and after queueing, and stays open on any other error.
 */
import type { StudioInstanceRecord, StudioScope } from '@shared/programs/studio-protocol';
import type { StudioSource } from '@shared/programs/studio-source';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DialogButtons } from '@/components/dialog-buttons';
import { Dialog, Input } from '@/components/ui';
import { useLongPastHint } from '@/features/plans/hooks/use-long-past-hint';
import { useNextStart } from '@/features/plans/hooks/use-next-start';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { hasUnreadableEntry, isWholeDay } from '@/lib/editors/unreadable-entry';
import { ipc } from '@/lib/ipc';
import { StudioFieldValidity, useFieldValidity } from '../hooks/use-field-validity';
import { StillQueued, useStudioCommand } from '../hooks/use-studio-command';
import {
  type StudioRecipient,
  useStudioInstances,
  useStudioRecipient,
} from '../hooks/use-studio-reads';
import { assignedBefore } from '../lib/assigned-before';
import { ReferenceValues } from './program-reference-input';
import { RecipientFields } from './recipient-fields';

interface AssignDialogProps {
  scope: StudioScope;
  source: StudioSource;
  initial: StudioRecipient | undefined;
  /**
   * Called only once the assignment has returned an instance, and before `onClose`; a queued
   * assignment skips it.
   */
  onAssigned: (clientId: string, instance: StudioInstanceRecord) => void;
  onClose: () => void;
}

export function AssignDialog({ scope, source, initial, onAssigned, onClose }: AssignDialogProps) {
  const { t } = useTranslation();
  const chosen = useStudioRecipient(scope, initial);
  const { clientId, targets } = chosen;
  const { contract: current } = useWorkspaceContract(clientId);
  // An explicit choice wins. Otherwise the client's current contract is proposed, but only if it
  // is among the targets; with neither, the id is '' and the assign button stays disabled.
  const contractId =
    chosen.contractId === ''
      ? (targets.find(({ id }) => id === current?.id)?.id ?? '')
      : chosen.contractId;
  const nextStart = useNextStart(clientId);
  // The proposal applies only while nothing was typed. An emptied field holds '', which is not
  // undefined, so it stays empty and asks for a date instead of jumping back to the proposal.
  const [start_date = nextStart, setStart] = useState<string>();
  // Keyed by client, so one client's values are not sent for another. After typing for "anna" and
  // switching to "ben", the values read as {}; going back shows anna's again, unless something was
  // typed for ben, since each change replaces the whole record.
  const [typed, setTyped] = useState<Record<string, Record<string, number>>>({});
  const reference_values = typed[clientId] ?? {};
  // Assignments of this same program under the chosen contract; undefined until they are loaded.
  // They feed the date's hint, where the warning about a day long past takes precedence.
  const earlier = useStudioInstances(scope, contractId).data?.instances.filter(
    ({ template_id }) => template_id === source.id,
  );
  const { isValid, report } = useFieldValidity();
  // Lets the confirm handler search the real inputs for text that can't be read as a number, which
  // the state doesn't show. If it finds one, the command is not run.
  const fields = useRef<HTMLDivElement>(null);
  const { run, send, isBusy } = useStudioCommand(scope, source.id);

  async function assign(): Promise<void> {
    try {
      // The command hook hands in the operation id, and the call has to pass it on with the data.
      const { instance } = await send((operation_id) =>
        ipc.programStudio.assign(scope, contractId, {
          operation_id,
          template_id: source.id,
          start_date,
          reference_values,
        }),
      );
      onAssigned(clientId, instance);
    } catch (error) {
      // A queued assignment closes the dialog too: another click would assign twice.
      if (!(error instanceof StillQueued)) throw error;
    }
    // Reached after success and after queueing; any other error has been thrown by now, which
    // leaves the dialog and its values in place.
    onClose();
  }

  return (
    <Dialog
      open
      title={t('programStudio.assignTitle', { name: source.name })}
      description={t('programStudio.assignHelp')}
      onClose={onClose}
      footer={
        <DialogButtons
          label={t('programStudio.assign')}
          isBusy={isBusy}
          disabled={contractId === '' || !isValid || !isWholeDay(start_date)}
          onCancel={onClose}
          // The example would take the place of a value that can't be read.
          onConfirm={() => hasUnreadableEntry(fields.current) || run(assign)}
        />
      }
    >
      <StudioFieldValidity value={report}>
        <div ref={fields} className="grid grid-cols-2 items-start gap-4">
          <RecipientFields recipient={{ ...chosen, contractId }} />
          <Input
            type="date"
            label={t('programs.start_date')}
            value={start_date}
            error={isWholeDay(start_date) ? undefined : t('programs.dateRequired')}
            hint={useLongPastHint(start_date) || assignedBefore(t, earlier)}
            onChange={({ target }) => setStart(target.value)}
          />
          <ReferenceValues
            // Whose they are comes first.
            references={clientId || scope === 'personal' ? source.references : []}
            key={clientId}
            values={reference_values}
            onChange={(values) => setTyped({ [clientId]: values })}
          />
        </div>
      </StudioFieldValidity>
    </Dialog>
  );
}
