/*
 * Takes the notification settings from a page and hands them to the code that shows the banners,
 * with defaults in place of unusable values.
 */
import { DEFAULT_NOTIFICATION_GATE as DEFAULTS } from '@shared/notifications/notification-gate';
import { z } from 'zod';
import { setNotificationGate } from '../../../windows/desktop-notifications';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/**
 * Fields fall back one by one: { enabled: false, sound: "yes" } keeps enabled off and takes the
 * default for sound and for the missing rest. The outer catch serves input that isn't an object,
 * so parsing doesn't throw.
 */
const gateSchema = z
  .object({
    enabled: z.boolean().catch(DEFAULTS.enabled),
    sound: z.boolean().catch(DEFAULTS.sound),
    messages: z.boolean().catch(DEFAULTS.messages),
    quietHoursEnabled: z.boolean().catch(DEFAULTS.quietHoursEnabled),
    quietHoursFrom: z.string().catch(DEFAULTS.quietHoursFrom),
    quietHoursTo: z.string().catch(DEFAULTS.quietHoursTo),
  })
  .catch(DEFAULTS);

/** The settings live in the page; the banners are shown from here. */
export class NotificationGateIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    setNotificationGate: {
      label: 'Set notification gate',
      args: ([gate]) => [gateSchema.parse(gate)],
      run: ([gate]) => setNotificationGate(gate),
    },
  };
}
