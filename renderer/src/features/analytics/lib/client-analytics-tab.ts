import type { TabRequest } from '@/lib/tabs/tab';

export const clientAnalyticsTab = (clientId: string, name: string): TabRequest => ({
  id: `analytics-client-${clientId}`,
  type: 'analytics-client',
  title: name,
  params: { clientId },
});
