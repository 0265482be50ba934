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
  /** Reports that something is typed in a form of this scope, until the result is called. */
  hold(scope: string): () => void;
}

export const KBDraftNavigationContext = createContext<KBDraftNavigation | null>(null);

/** The scopes in which something is typed. What holds their forms stays in view when it is deleted. */
export const KBHeldScopesContext = createContext<readonly string[]>([]);

/** The levels whose forms show the chosen course. */
export const COURSE_DRAFTS = ['modules', 'lessons'];

/** A bare level among `scopes` means all its forms. */
export const liesIn = (scopes: readonly string[], scope: string): boolean =>
  scopes.some((wanted) => scope === wanted || scope.startsWith(`${wanted}:`));

/** Runs `action` once no form of these scopes is in its way. */
export function requestKBContext(
  navigation: KBDraftNavigation | null,
  scopes: readonly string[],
  action: () => void,
): void {
  const inTheWay = () =>
    [...(navigation?.drafts.values() ?? [])].filter((draft) => liesIn(scopes, draft.scope));
  const proceed = () => inTheWay().every((draft) => draft.discard()) && action();
  if (inTheWay().some((draft) => draft.isBusy())) return;
  if (inTheWay().some((draft) => draft.isDirty())) navigation?.ask(proceed);
  else proceed();
}

export const draftScope = (level: string, parentId: string | undefined) =>
  parentId ? `${level}:${parentId}` : level;
