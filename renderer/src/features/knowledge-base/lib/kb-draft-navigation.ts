import { createContext } from 'react';

export interface KBDraft {
  /** The form's level, then a colon and the id of its parent if it has one. */
  readonly scope: string;
  isDirty(): boolean;
  isBusy(): boolean;
  /** False when the draft can't be dropped now. */
  discard(): boolean;
}

/** The open forms of one page. */
export interface KBDraftNavigation {
  readonly drafts: Map<string, KBDraft>;
  /** Asks the user whether to drop unsaved input, and calls `proceed` if so. */
  ask(proceed: () => void): void;
}

export const KBDraftNavigationContext = createContext<KBDraftNavigation | null>(null);

/** Runs `action` once no form of these scopes is in its way. A bare level means all its forms. */
export function requestKBContext(
  navigation: KBDraftNavigation | null,
  scopes: readonly string[],
  action: () => void,
): void {
  const inTheWay = () =>
    [...(navigation?.drafts.values() ?? [])].filter((draft) =>
      scopes.some((scope) => draft.scope === scope || draft.scope.startsWith(`${scope}:`)),
    );
  const proceed = () => inTheWay().every((draft) => draft.discard()) && action();
  if (inTheWay().some((draft) => draft.isBusy())) return;
  if (inTheWay().some((draft) => draft.isDirty())) navigation?.ask(proceed);
  else proceed();
}

export const draftScope = (level: string, parentId: string | undefined) =>
  parentId ? `${level}:${parentId}` : level;
