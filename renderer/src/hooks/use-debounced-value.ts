import { useEffect, useState } from 'react';

/**
 * Follows `value` once it has been stable for `delayMs`, so that typing doesn't drive every query.
 */
export function useDebouncedValue<T>(value: T, delayMs: number): T {
  const [settled, setSettled] = useState(() => value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(() => value), delayMs);
    return () => clearTimeout(timer);
  }, [value, delayMs]);
  return delayMs > 0 ? settled : value;
}
