/*
 * Answers replay requests for chat events through `chatEvents.page`.
 */
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

export const routes: RouteFamily = ({ chatEvents }) => [
  route('GET /api/v2/chat/events', (call) => chatEvents.page(call)),
];
