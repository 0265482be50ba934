import { BRAND_CONFIG } from '../brand/brand-config';

declare global {
  /** Replaced by the bundler with the names in `QUORVANDEL_AI`. */
  const __AI_SURFACES__: readonly string[];
}

/** Fixed when the application is built. Both are off unless the build asks for them. */
export const AI_AVAILABILITY: { readonly mcp: boolean; readonly chat: boolean } = {
  /** Desktop assistants that connect to the local tool server. */
  mcp: __AI_SURFACES__.includes('mcp'),
  /** The chat inside the application. */
  chat: __AI_SURFACES__.includes('chat'),
};

export const hasAi = (): boolean => AI_AVAILABILITY.mcp || AI_AVAILABILITY.chat;

export const hasAiChat = (): boolean => AI_AVAILABILITY.chat && BRAND_CONFIG.features.aiChat;
