import { decodeValue, encodeValue } from '@shared/bridge/codec';

/** What arrives at the other side of the bridge; what can't be sent is refused here, too. */
export const travel = (value: unknown): unknown => decodeValue(encodeValue(value));
