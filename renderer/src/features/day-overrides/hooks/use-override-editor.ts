/*
 * Keeps the draft of one day override and writes it. The draft is the stored override with the
 * user's edits laid over it, and both the dirty check and the saved input derive from that merge.
 * Saving and removing go through `write`, whose promise sits in `running`, so that only one write
 * runs at a time. The host asks about the draft or drops it through `draftControlRef`.
 */
import type { DayOverrideResponse } from '@shared/bridge/members/day-overrides';
import type { DayOverrideFeature } from '@shared/contracts/day-overrides';
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useRetained } from '@/hooks/use-retained';
import { type Sentence, useSentence } from '@/hooks/use-sentence';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { friendlyError } from '@/lib/friendly-error';
import { type OverrideDraft, stableSnapshot } from '../lib/override-draft';
import { isReadableReplacePayload, supplementReplacementKey } from '../lib/replace-payload';
import { useDayOverrideMutations } from './use-day-override-mutations';

export interface DayOverrideDraftControl {
  isDirty(): boolean;
  isBusy(): boolean;
  /** Returns false while a write is running. */
  discard(): boolean;
}

export interface OverrideEditorOptions {
  date: string;
  feature: DayOverrideFeature;
  clientContractId: string | null;
  existingOverrideId?: string | null | undefined;
  initial?: OverrideDraft | null | undefined;
  draftControlRef?: Ref<DayOverrideDraftControl>;
  /** The overrides are loading or failed to: a save might duplicate or overwrite one. */
  readBlocked?: boolean;
  onBusyChange?: (busy: boolean) => void;
  onClose: () => void;
  onSaved?: () => void;
}

export function useOverrideEditor(options: OverrideEditorOptions) {
  const { date, feature, clientContractId, existingOverrideId, onBusyChange } = options;
  const { t } = useTranslation();
  const mutations = useDayOverrideMutations();
  /** Laid over the stored override, which may still be loading, or change meanwhile. */
  const [edits, setEdits] = useState<Partial<OverrideDraft>>({});
  // The supplement choice last found valid, as reported by the caller. It is compared with the key
  // of the current choice, so picking another plan voids it without a reset.
  const [validatedKey, setValidatedKey] = useState<string | null>(null);
  const [error, sayError] = useSentence();
  const [isBusy, setBusy] = useState(false);
  // A ref beside `isBusy`, since it changes at once: a second click before the next render finds
  // the running write instead of starting another.
  const running = useRef<Promise<void>>(null);

  // Once a colleague has removed it, a note must not become that of a skipped day.
  const initial = useRetained(options.initial);
  const stored: OverrideDraft = {
    mode: initial?.mode ?? 'skip',
    note: initial?.note || null,
    payload: initial?.payload ?? null,
  };
  // With a stored note "a" and the edit `{ mode: 'replace' }`, the draft is a replacement with
  // note "a". Fields that weren't edited follow the stored override when it changes.
  const draft = { ...stored, ...edits };
  const isDirty = stableSnapshot(draft) !== stableSnapshot(stored);
  // A readable shape is enough for the other features; a supplement plan must also have been
  // validated for this very contract.
  const hasReplacement =
    isReadableReplacePayload(feature, draft.payload) &&
    (feature !== 'supplement' ||
      (validatedKey !== null &&
        validatedKey === supplementReplacementKey(clientContractId, draft.payload)));
  // Only the mode "replace" needs a payload. The others can be saved without one.
  const canSave = !options.readBlocked && (draft.mode !== 'replace' || hasReplacement);

  async function write(send: () => Promise<DayOverrideResponse>): Promise<void> {
    setBusy(true);
    sayError();
    // A rejected call takes the shape of a refusal, so both are handled below.
    const result = await send().catch((cause: unknown) => ({ success: false, error: cause }));
    setBusy(false);
    running.current = null;
    if (!result.success) {
      // Without a contract, any failure is explained by the missing contract, whatever the error
      // says.
      const reason: Sentence = (t) =>
        clientContractId
          ? friendlyError(result.error, t)
          : t('workouts.overrides.contractRequired');
      sayError(reason);
      throw new Error(reason(t));
    }
    // Edits are cleared only after success, so a failed write leaves the draft as it was.
    setEdits({});
    options.onSaved?.();
    options.onClose();
  }

  async function save(): Promise<void> {
    if (!canSave) throw new Error(t('workouts.overrides.incomplete'));
    // While a write is running, this waits for that one and sends nothing itself. A new override
    // gets its id here, and a payload left from "replace" isn't sent with another mode.
    running.current ??= write(() =>
      mutations.upsert({
        id: existingOverrideId ?? crypto.randomUUID(),
        feature,
        override_date: date,
        mode: draft.mode,
        payload: draft.mode === 'replace' ? draft.payload : null,
        note: draft.note?.trim() || null,
        client_contract_id: clientContractId,
      }),
    );
    await running.current;
  }

  // Keeps the edits during a write, which may still fail. The result tells the host whether it may
  // go on.
  function discard(): boolean {
    if (!running.current) setEdits({});
    return !running.current;
  }

  /** What may come back to its author are words: the rest wasn't typed. */
  useWindowCloseSave(() => isDirty, save, { getDraft: () => draft.note ?? '', discard });
  useImperativeHandle(options.draftControlRef, () => ({
    isDirty: () => isDirty,
    isBusy: () => running.current !== null,
    discard,
  }));
  // The cleanup also runs when the editor unmounts during a write, so the host isn't left busy.
  useEffect(() => {
    if (!isBusy) return;
    onBusyChange?.(true);
    return () => onBusyChange?.(false);
  }, [isBusy, onBusyChange]);

  // After a failed write, `error` already holds the reason. This only keeps the rejection from
  // going unhandled; the save given to `useWindowCloseSave` does reject.
  const shownInForm = () => {};
  return {
    draft,
    error,
    isBusy,
    canSave,
    setValidatedKey,
    change: (part: Partial<OverrideDraft>) => setEdits((before) => ({ ...before, ...part })),
    save: () => save().catch(shownInForm),
    remove(id: string) {
      running.current ??= write(() => mutations.remove(id));
      running.current.catch(shownInForm);
    },
  };
}
