import { type SdkStorageService, sdkStorage } from '../sdk-storage';
import { type HealthErasureState, healthErasureState } from './erasure-state';
import { type MediaGuard, setHealthMediaGuard } from './media-guard';

/**
 * Puts the health rules between the mirror and its readers, and between the media and the
 * pages. Called once at start-up, before anything reads.
 */
export function installHealthProtection(
  store: SdkStorageService = sdkStorage,
  health: HealthErasureState = healthErasureState,
): void {
  store.setHealthAdmission(
    (table, row, actor) => health.admit(table, row, actor),
    (actor) => health.admitBatch(actor),
    (actor, table) => health.canPageBeforeHealthAdmission(actor, table),
    (actor, table, fields) => health.canFilterBeforeHealthAdmission(actor, table, fields),
    (actor, table) => health.subjectsLosingRows(actor, table),
  );
  const currentMediaGuard = (): MediaGuard => {
    const owner = store.getMirrorOwner();
    return owner === null ? () => true : health.mediaGuard(owner);
  };
  setHealthMediaGuard((reference) => currentMediaGuard()(reference), currentMediaGuard);
}
