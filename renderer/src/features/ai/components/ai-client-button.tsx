import { hasAi } from '@shared/ai/availability';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { UIcon } from '@/components/ui/uicon';
import { cn } from '@/lib/cn';
import { openAiPage } from '../lib/open-ai-page';

/** Opens the AI page, for one client when given. */
export function AiClientButton({ clientId }: { clientId?: string | undefined }) {
  const { t } = useTranslation();
  return (
    // A disabled button takes no pointer events, so the tooltip sits on its wrapper.
    <span title={t(hasAi() ? 'ai.title' : 'ai.disabledTitle')} className="inline-flex shrink-0">
      <Button
        variant="ghost"
        size="sm"
        disabled={!hasAi()}
        aria-label={t('ai.title')}
        className={cn(!clientId && 'w-7 px-0')}
        onClick={() => openAiPage(clientId)}
      >
        <UIcon name="link" size={14} />
        {clientId && t('ai.clientAction')}
      </Button>
    </span>
  );
}
