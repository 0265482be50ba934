import { AI_AVAILABILITY } from '@shared/ai/availability';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { UIcon } from '@/components/ui/uicon';
import { useAuthStore } from '@/stores/auth-store';

const HAS_AI_CHAT = AI_AVAILABILITY.chat && BRAND_CONFIG.features.aiChat;

const useIsStaff = (): boolean =>
  useAuthStore(({ role }) => role === 'owner' || role === 'manager' || role === 'trainer');

export const useAiChatAllowed = (): boolean => useIsStaff() && HAS_AI_CHAT;

/** Shows and hides the AI chat. In a build without one it stays in view, disabled. */
export function AiToggle({ expanded, onToggle }: { expanded: boolean; onToggle: () => void }) {
  const { t } = useTranslation();
  if (!useIsStaff()) return null;
  return (
    // A disabled button takes no pointer events, so the tooltip sits on its wrapper.
    <span title={t(HAS_AI_CHAT ? 'aiChat.toggle' : 'ai.disabledTitle')} className="no-drag flex">
      <Button
        variant="ghost"
        size="sm"
        disabled={!HAS_AI_CHAT}
        aria-label={t('aiChat.toggle')}
        aria-expanded={HAS_AI_CHAT && expanded}
        onClick={onToggle}
        className="aria-expanded:bg-surface-2 aria-expanded:text-foreground"
      >
        <UIcon name="chat" size={14} />
        {t('aiChat.shortTitle')}
      </Button>
    </span>
  );
}
