import type { Winner } from '@shared/sdk/merge-documents';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';
import { StudioNotice } from './studio-notice';

interface ConflictNoticeProps {
  /** Says what becomes of the other version. */
  text: string;
  onResolve: (winner: Winner) => void;
}

/** Somebody else has saved the program since this edit of it was begun. */
export function ConflictNotice({ text, onResolve }: ConflictNoticeProps) {
  const { t } = useTranslation();
  return (
    <StudioNotice text={text}>
      <Button variant="secondary" size="sm" onClick={() => onResolve('latest')}>
        {t('programStudio.takeServer')}
      </Button>
      <Button variant="secondary" size="sm" onClick={() => onResolve('own')}>
        {t('programStudio.keepLocal')}
      </Button>
    </StudioNotice>
  );
}
