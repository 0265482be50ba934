import { hasAiChat } from '@shared/ai/availability';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { UIcon } from '@/components/ui/uicon';
import { useHasAiChatRole } from '@/features/ai/hooks/use-ai-chat-allowed';

/** Shows and hides the AI chat. In a build without one it stays in view, disabled. */
export function AiToggle({ expanded, onToggle }: { expanded: boolean; onToggle: () => void }) {
  const { t } = useTranslation();
  if (!useHasAiChatRole()) return null;
  return (
    // A disabled button takes no pointer events, so the tooltip sits on its wrapper.
    <span title={t(hasAiChat() ? 'aiChat.toggle' : 'ai.disabledTitle')} className="no-drag flex">
      <Button
        variant="ghost"
        size="sm"
        disabled={!hasAiChat()}
        aria-label={t('aiChat.toggle')}
        aria-expanded={hasAiChat() && expanded}
        onClick={onToggle}
        className="aria-expanded:bg-surface-2 aria-expanded:text-foreground"
      >
        <UIcon name="chat" size={14} />
        {t('aiChat.shortTitle')}
      </Button>
    </span>
  );
}
