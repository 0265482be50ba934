import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Spinner } from '@/components/ui/spinner';

interface ChatMediaFallbackProps {
  pending: boolean;
  label: string;
  onRetry: () => void;
}

/** Fills the box of an attachment that is still being processed, or can't be shown. */
export function ChatMediaFallback({ pending, label, onRetry }: ChatMediaFallbackProps) {
  const { t } = useTranslation();
  return (
    <div className="flex size-full flex-col items-center justify-center gap-1 rounded-card bg-surface-2 p-2 text-2xs text-foreground-muted">
      {pending && <Spinner size="sm" />}
      {pending ? t('chat.media.processing') : label}
      {!pending && (
        <Button type="button" variant="ghost" size="sm" onClick={onRetry}>
          {t('chat.media.retry')}
        </Button>
      )}
    </div>
  );
}
