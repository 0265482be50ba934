import { AI_AVAILABILITY } from '@shared/ai/availability';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { useAuthStore } from '@/stores/auth-store';

export const hasAiChat = (): boolean => AI_AVAILABILITY.chat && BRAND_CONFIG.features.aiChat;

export const useHasAiChatRole = (): boolean =>
  useAuthStore(({ role }) => role === 'owner' || role === 'manager' || role === 'trainer');

export const useAiChatAllowed = (): boolean => useHasAiChatRole() && hasAiChat();
