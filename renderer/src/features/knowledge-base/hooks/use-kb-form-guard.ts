/*
 * Guards one open form from its first render on, when it captures the account and the initial
 * values. Later renders compare against both: differing values make the form dirty, a differing
 * account disables it. A ref serves as the lock that `submit` takes and `cancel` respects. The
 * same dirty check and discard are handed to two outside parties, the page's draft navigation and
 * the window-close handling, so both judge the form alike.
 */
import { useContext, useEffect, useId, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useSentence } from '@/hooks/use-sentence';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { friendlyError } from '@/lib/friendly-error';
import { useAuthStore } from '@/stores/auth-store';
import { draftScope, KBDraftNavigationContext } from '../lib/kb-draft-navigation';
import type { KBLevel } from '../lib/kb-rows';
import { kbActorKey, useKBCompletionFence } from './use-kb-completion-fence';

/** Keeps an inline form from writing twice, writing for another account, or vanishing unasked. */
export function useKBFormGuard(
  scope: KBLevel,
  values: object,
  onCancel: () => void,
  sourceId?: string,
  parentId?: string,
) {
  const { t } = useTranslation();
  const id = useId();
  const navigation = useContext(KBDraftNavigationContext);
  // `getState` is passed as the initializer and so runs once; the owner stays the account that
  // opened the form, whoever signs in later.
  const [owner] = useState(useAuthStore.getState);
  // Only the first render's text is kept. The comparison is by JSON, so typing something and then
  // restoring it makes the form clean again.
  const [baseline] = useState(JSON.stringify(values));
  const isCurrent = useKBCompletionFence(`${scope}:${sourceId ?? ''}:${parentId ?? ''}`);
  const isForeign = useAuthStore(kbActorKey) !== kbActorKey(owner);
  const [saving, setSaving] = useState(false);
  const [failure, sayFailure] = useSentence();
  // Refs, since a second press can arrive before the next render.
  const isLocked = useRef(false);
  // Nothing resets this: after a cancel the form counts as clean for good, even if `hasInput` is
  // still true until it disappears.
  const isDiscarded = useRef(false);

  const hasInput = JSON.stringify(values) !== baseline;
  // A running write counts as dirty even without changed input, so the window doesn't close in the
  // middle of it.
  const isDirty = () => !isDiscarded.current && (isLocked.current || hasInput);
  const registeredScope = draftScope(scope, parentId);

  // Returns false and leaves the form open while a write runs, since its outcome could no longer
  // be shown.
  function cancel(): boolean {
    if (isLocked.current) return false;
    isDiscarded.current = true;
    onCancel();
    return true;
  }
  const discard = () => isCurrent() && cancel();

  // Doesn't reject when `run` fails: the error becomes the `error` sentence and the lock is
  // released, so the user can press again.
  async function submit(run: () => Promise<unknown>): Promise<void> {
    if (isLocked.current || !isCurrent()) return;
    // This must happen before the first `await`. The state set on the next line only reaches the
    // buttons with the next render.
    isLocked.current = true;
    setSaving(true);
    sayFailure();
    try {
      await run();
    } catch (error) {
      // A failure that arrives after the context has moved on is dropped, as it would appear under
      // a form it doesn't belong to.
      if (isCurrent()) sayFailure((t) => friendlyError(error, t));
    } finally {
      isLocked.current = false;
      setSaving(false);
    }
  }

  // Has no dependency list on purpose of freshness: each render registers again, so the map holds
  // an `isDirty` that sees the latest values. The cleanup removes the entry under the same id,
  // also on unmount.
  useLayoutEffect(() => {
    navigation?.drafts.set(id, {
      scope: registeredScope,
      isDirty,
      isBusy: () => isLocked.current,
      discard,
    });
    return () => void navigation?.drafts.delete(id);
  });
  // The scope is held only while the values differ from the baseline. The function that `hold`
  // returns serves as the cleanup, so clearing the input or unmounting releases it.
  useEffect(
    () => (hasInput ? navigation?.hold(registeredScope) : undefined),
    [hasInput, navigation, registeredScope],
  );

  // Clients may be reading the course, so a half-written text is never saved unasked.
  async function refuseClose(): Promise<void> {
    // Throwing is what refuses the close. A clean form returns normally, and the lock decides
    // which of the two sentences is given.
    if (isDirty())
      throw new Error(t(isLocked.current ? 'kb.form.saveInProgress' : 'kb.form.saveBeforeClose'));
  }
  // Names the account that opened the form, not the one signed in now, so a recovered draft can be
  // matched to its owner.
  const snapshot = {
    kind: 'knowledge_base_draft',
    scope,
    actorId: owner.userId,
    companyId: owner.companyId,
    sourceId: sourceId ?? null,
    parentId: parentId ?? null,
    values,
  };
  useWindowCloseSave(isDirty, refuseClose, {
    getDraft: () => JSON.stringify(snapshot, null, 2),
    discard,
  });

  // A changed account outranks an earlier failure, because trying again can't help then.
  const error = isForeign ? t('kb.form.contextChanged') : failure;
  return { saving, disabled: saving || isForeign, error, submit, cancel };
}
