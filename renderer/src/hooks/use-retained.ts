import { useState } from 'react';

/** The value, or the last one that there was once it is gone. */
export function useRetained<T>(value: T | null | undefined): T | null {
  const [retained, setRetained] = useState(value ?? null);
  if (value && value !== retained) setRetained(value);
  return value ?? retained;
}
