import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/** The demo publishes no legal documents, so nobody has one to accept. */
const NO_LEGAL_DUTIES = { requirements: [], erasures: [], enforcement: false };

export const routes: RouteFamily = ({ epochs }) => [
  route('GET /api/v2/legal/status', ({ caller }) =>
    json({ ...NO_LEGAL_DUTIES, health_epochs: epochs.of(caller.userId) }),
  ),
];
