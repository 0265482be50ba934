import { useEffect, useRef, useState } from 'react';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { showErrorToast } from '@/lib/feedback';
import { WordedError } from '@/lib/friendly-error';
import { onServerBack } from '@/stores/sync-store';
import { isOutdatedRefusal, refusalText } from '../lib/refusals';

interface VersionedDraftOptions<Target, Draft> {
  /** The latest version of what is edited. */
  target: Target;
  /** Returns a sentence for a draft that must not be sent. */
  problemOf(draft: Draft, base: Target): string | null;
  /** What was typed, for a user who can't save it any more. */
  wordsOf(draft: Draft, base: Target): string;
  /** Resolves once `target` has been read again. */
  send(draft: Draft, base: Target): Promise<unknown>;
}

interface SaveState {
  readonly isSaving?: true;
  readonly error?: string;
  /** The error is a change elsewhere. */
  readonly isOutdated?: boolean;
}

/**
 * A draft that remembers the version it began on, so that the server can refuse it after a change
 * elsewhere. Without a draft the editor follows the latest version.
 */
export function useVersionedDraft<Target, Draft>({
  target,
  problemOf,
  wordsOf,
  send,
}: VersionedDraftOptions<Target, Draft>) {
  const [edit, showEdit] = useState<{ base: Target; draft: Draft } | null>(null);
  const latestEdit = useRef(edit);
  const setEdit = (next: typeof edit) => {
    latestEdit.current = next;
    showEdit(next);
  };
  const [state, setState] = useState<SaveState>({});
  const running = useRef<Promise<void>>(null);

  async function attempt({ draft, base }: NonNullable<typeof edit>): Promise<void> {
    setState({ isSaving: true });
    const problem = problemOf(draft, base);
    const next: SaveState = problem
      ? { error: problem }
      : await send(draft, base).then(
          () => ({}),
          (refusal) => ({ error: refusalText(refusal), isOutdated: isOutdatedRefusal(refusal) }),
        );
    setState(next);
    if (next.error) throw new WordedError(next.error);
    setEdit(null);
  }
  async function save(): Promise<void> {
    if (!latestEdit.current) return;
    running.current ??= attempt(latestEdit.current).finally(() => {
      running.current = null;
    });
    await running.current;
  }
  function discard(): boolean {
    if (running.current) return false;
    setEdit(null);
    setState({});
    return true;
  }
  // What failed during an outage may work now; a change elsewhere still stands.
  useEffect(
    () => onServerBack(() => setState((now) => (now.error && !now.isOutdated ? {} : now))),
    [],
  );
  // The row or the popover around an editor closes at any time, and must not take the draft along.
  const [scope] = useState(useActorScope());
  const leave = useRef(save);
  useEffect(() => {
    leave.current = save;
  });
  useEffect(
    () => () => {
      if (currentActorScope() === scope) leave.current().catch(showErrorToast);
    },
    [scope],
  );
  useWindowCloseSave(() => edit !== null, save, {
    getDraft: () => (edit ? wordsOf(edit.draft, edit.base) : ''),
    discard,
  });

  return {
    ...state,
    base: edit?.base ?? target,
    draft: edit?.draft,
    discard,
    /** A failure ends in `error`. */
    save: () => save().catch(() => {}),
    /** Goes on from a newer version, once a change elsewhere has made the server refuse the draft. */
    rebase(latest: Target, merge: (draft: Draft, base: Target) => Draft) {
      const current = latestEdit.current;
      if (current) setEdit({ base: latest, draft: merge(current.draft, current.base) });
      setState({});
    },
    change(draft: Draft) {
      setEdit({ base: edit?.base ?? target, draft });
      setState({});
    },
  };
}
