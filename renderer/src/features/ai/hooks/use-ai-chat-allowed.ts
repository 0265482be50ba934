/*
 * Decides from the user's role and the chat's availability whether to offer the chat.
 */
import { hasAiChat } from '@shared/ai/availability';
import { useAuthStore } from '@/stores/auth-store';

export const useHasAiChatRole = (): boolean =>
  useAuthStore(({ role }) => role === 'owner' || role === 'manager' || role === 'trainer');

/**
 * The hook comes first, so that && can't skip it in some renders.
 */
export const useAiChatAllowed = (): boolean => useHasAiChatRole() && hasAiChat();
