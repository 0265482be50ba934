/*
 * Keeps the state of one message meant for many recipients: the selection, the text, an uploaded
 * file and the outcome for each recipient. Attaching and sending run as two separate attempts that
 * report failures through the same sentence, and sending is refused while either runs. A send
 * turns the reply into outcomes, merges them with those already held, then either clears the
 * message or narrows the selection for another try.
 */
import { wasNotSent } from '@shared/chat/broadcast-failure';
import { useState } from 'react';
import { useRemaining } from '@/hooks/use-remaining';
import { useSentence } from '@/hooks/use-sentence';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { countBucket, trackUsage } from '@/lib/usage/reporting';
import {
  type BroadcastOutcome,
  blockedRecipients,
  hasUnresolved,
  mergeOutcomes,
  outcomeOf,
  type Recipient,
} from '../lib/broadcast-outcomes';
import { uploadErrorText, uploadStep } from '../lib/upload-error';
import { useAttempt } from './use-attempt';
import { useBroadcast } from './use-chat-mutations';

const FILTERS = [
  { name: 'Media', extensions: ['jpg', 'jpeg', 'png', 'gif', 'mp4', 'webm', 'mp3', 'pdf'] },
];

/** A broadcast and what became of it. Only a proven non-delivery is ever selected again. */
export function useBroadcastDraft(contacts: readonly Recipient[]) {
  const [chosen, setSelected] = useState<ReadonlySet<string>>(new Set());
  // What follows reads `selected`, not `chosen`, so the contacts passed in now have a say in who
  // is sent to.
  const selected = useRemaining(chosen, contacts);
  const [body, setBody] = useState('');
  const [attachment, setAttachment] = useState<{ id: string; name: string }>();
  const [outcomes, setOutcomes] = useState<readonly BroadcastOutcome[]>([]);
  const [error, sayError] = useSentence();
  const broadcast = useBroadcast();
  const showFailure = (failure: unknown) => sayError(uploadErrorText(failure));
  const upload = useAttempt(showFailure);
  const delivery = useAttempt(showFailure);
  const isBusy = upload.isRunning || delivery.isRunning;
  // A text of spaces alone counts as empty, but an attachment needs no text.
  const canSend = selected.size > 0 && (body.trim() !== '' || attachment !== undefined) && !isBusy;

  const attach = () =>
    upload.run(async (guard) => {
      sayError();
      const picked = await guard(ipc.chat.openFileDialog({ filters: FILTERS }));
      // Without a path the attempt ends here, and an attachment chosen earlier stays.
      const path = picked.success && picked.data?.filePath;
      if (!path) return;
      const { id, media_type } = uploadStep(await guard(ipc.files.uploadViaServer(path)));
      // Splits at both kinds of slash, so `C:\docs\plan.pdf` and `/docs/plan.pdf` both give
      // `plan.pdf`. An empty last part falls back to the media type.
      setAttachment({ id, name: path.split(/[\\/]/).at(-1) || media_type });
    });

  // Returns a failure instead of throwing it, because `send` must still work out an outcome for
  // each recipient when the reply is lost.
  async function deliver(recipientUserIds: readonly string[]) {
    try {
      const result = await broadcast.mutateAsync({
        recipientUserIds,
        bodyText: body.trim(),
        attachmentId: attachment?.id,
      });
      trackUsage('broadcast_sent', { recipients: countBucket(recipientUserIds.length) });
      return { rows: result?.recipients ?? [] };
    } catch (failure) {
      // Otherwise the server may have committed all the same, so every outcome is unknown.
      return { rows: [], failure, isUnsent: wasNotSent(failure) };
    }
  }

  function clearMessage(): void {
    setBody('');
    setAttachment(undefined);
  }

  const send = () =>
    delivery.run(async (guard) => {
      if (!canSend) return;
      sayError();
      // The ids are fixed before the wait, so the outcomes belong to those the message was
      // addressed to even if the selection changes meanwhile.
      const ids = [...selected];
      const { rows, failure, isUnsent } = await guard(deliver(ids));
      if (failure) showFailure(failure);
      // Nothing went out, so text, selection and earlier outcomes stay as they are for another
      // try.
      if (isUnsent) return;
      const latest = ids.map((id) =>
        outcomeOf({ id, name: contacts.find((each) => each.id === id)?.name ?? id }, rows),
      );
      const shown = mergeOutcomes(outcomes, latest);
      setOutcomes(shown);
      // Sent to A, B and C with something unresolved and only B retryable, the selection becomes B
      // alone and the message stays. Only this send's outcomes are used, so a recipient of an
      // earlier one is not selected again.
      if (!hasUnresolved(shown)) clearMessage();
      else setSelected(new Set(latest.filter(({ retryable }) => retryable).map(({ id }) => id)));
    });

  /** While nobody is known to have received the message, its text may stand nowhere else. */
  function startNew(): void {
    // With no outcomes yet `some` gives false, so the text and attachment are kept.
    if (outcomes.some(({ status }) => status !== 'unknown')) clearMessage();
    setSelected(new Set());
    setOutcomes([]);
    sayError();
  }

  useUnsentGuard({
    isUnsent: body.trim() !== '' || attachment !== undefined,
    isSending: delivery.isRunning,
    reason: i18n.t('chat.composer.unsent'),
    text: body,
    discard: clearMessage,
  });

  return {
    selected,
    setSelected,
    blocked: blockedRecipients(outcomes),
    body,
    setBody,
    attachment,
    attach,
    removeAttachment: () => setAttachment(undefined),
    outcomes,
    error,
    canSend,
    send,
    startNew,
    isSending: delivery.isRunning,
    isBusy,
  };
}
