/*
 * Shares two contexts with the forms below: a navigation object with the drafts and its functions,
 * and the list of scopes held at present. An action passed to ask is parked until the user
 * confirms the dialog, and is dropped on cancel.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui';
import {
  type KBDraftNavigation,
  KBDraftNavigationContext,
  KBHeldScopesContext,
} from '../lib/kb-draft-navigation';

/** Knows the forms below it, and asks before their input is dropped. */
export function KBDraftGuard({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  // The callback is wrapped in an object because React would call a bare function given to the
  // setter as an updater.
  const [question, setQuestion] = useState<{ proceed: () => void }>();
  const [heldScopes, setHeldScopes] = useState<readonly string[]>([]);
  // Created once, so consumers of this context don't render again when a scope is held. Its
  // functions use nothing but state setters and therefore can't go stale.
  const [navigation] = useState<KBDraftNavigation>(() => ({
    drafts: new Map(),
    ask: (proceed) => setQuestion({ proceed }),
    hold(scope) {
      setHeldScopes((scopes) => [...scopes, scope]);
      return () => setHeldScopes((scopes) => scopes.filter((held) => held !== scope));
    },
  }));
  return (
    <KBDraftNavigationContext value={navigation}>
      <KBHeldScopesContext value={heldScopes}>{children}</KBHeldScopesContext>
      <ConfirmDialog
        open={question !== undefined}
        title={t('kb.confirm.discardTitle')}
        message={t('kb.confirm.discardBody')}
        confirmLabel={t('common.discard')}
        onCancel={() => setQuestion(undefined)}
        onConfirm={() => {
          // Closes first, so that a new question raised by proceed isn't cleared again. The
          // callback is still at hand in this render's question.
          setQuestion(undefined);
          question?.proceed();
        }}
      />
    </KBDraftNavigationContext>
  );
}
