/*
 * Reads feature flags, one by its name or all as a map, and refreshes them into the same map
 * shape.
 */
import { bareRequest, request } from '../member';

export const featureFlagMembers = {
  getFeatureFlags: request<[], Readonly<Record<string, boolean>>>('featureFlags:getAll'),
  isFeatureEnabled: bareRequest<[flag: string], boolean>('featureFlags:isEnabled'),
  refreshFeatureFlags: request<[], Readonly<Record<string, boolean>>>('featureFlags:refresh'),
};
