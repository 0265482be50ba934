import { sdkStorage } from './sdk-storage';
import type { StoreDatabase } from './store/connection';

/**
 * The store's open connection for services that keep tables of their own in its file, or null
 * while it is closed. A wipe of the mirror drops those tables: create them again when missing.
 */
export const sdkOutboxDb = (): StoreDatabase | null => sdkStorage.connection;
