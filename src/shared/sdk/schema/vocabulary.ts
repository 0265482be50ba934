/** Who may see that somebody is online. */
export const CHAT_PRESENCE_VISIBILITY_VALUES = ['contacts', 'nobody'] as const;
