import { setFlagsFromString } from 'node:v8';

/**
 * On a machine with much memory the engine lets the heap grow to four times what is in use before
 * it collects. A report over thousands of clients would leave hundreds of megabytes of dead rows.
 */
export const limitHeapGrowth = (): void => setFlagsFromString('--heap-growing-percent=50');
