import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Spinner } from '@/components/ui/spinner';
import { openExternal } from '@/lib/open-external';

interface ChatMediaFallbackProps {
  /** False while the server still processes it. */
  failed: boolean;
  label: string;
  /** An address outside the company, which only the user opens. */
  link: string | null;
  retry: () => void;
}

/** Fills the box of an attachment that is still being processed, or can't be shown. */
export function ChatMediaFallback({ failed, label, link, retry }: ChatMediaFallbackProps) {
  const { t } = useTranslation();
  return (
    <div className="flex size-full flex-col items-center justify-center gap-1 rounded-card bg-surface-2 p-2 text-2xs text-foreground-muted">
      {!failed && <Spinner size="sm" />}
      {failed ? label : t('chat.media.processing')}
      {failed && (
        <Button
          type="button"
          variant="ghost"
          size="sm"
          title={link ?? undefined}
          onClick={link ? () => openExternal(link) : retry}
        >
          {t(link ? 'chat.media.openLink' : 'chat.media.retry')}
        </Button>
      )}
    </div>
  );
}
