import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui';
import { type KBDraftNavigation, KBDraftNavigationContext } from '../lib/kb-draft-navigation';

/** Knows the forms below it, and asks before their input is dropped. */
export function KBDraftGuard({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  const [question, setQuestion] = useState<{ proceed: () => void }>();
  const [navigation] = useState<KBDraftNavigation>(() => ({
    drafts: new Map(),
    ask: (proceed) => setQuestion({ proceed }),
  }));
  return (
    <KBDraftNavigationContext value={navigation}>
      {children}
      <ConfirmDialog
        open={question !== undefined}
        title={t('kb.confirm.discardTitle')}
        message={t('kb.confirm.discardBody')}
        confirmLabel={t('kb.confirm.discard')}
        onCancel={() => setQuestion(undefined)}
        onConfirm={() => {
          setQuestion(undefined);
          question?.proceed();
        }}
      />
    </KBDraftNavigationContext>
  );
}
