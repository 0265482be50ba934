import { createContext, useCallback, useState } from 'react';

type Report = (fieldId: string, isValid: boolean) => void;

/** Through this, inputs that keep their own text report whether it can be read. */
export const StudioFieldValidity = createContext<Report>(() => {});

export function useFieldValidity() {
  const [invalid, setInvalid] = useState<readonly string[]>([]);
  const report = useCallback<Report>(
    (fieldId, isValid) =>
      setInvalid((ids) => {
        if (ids.includes(fieldId) !== isValid) return ids;
        return isValid ? ids.filter((id) => id !== fieldId) : [...ids, fieldId];
      }),
    [],
  );
  return { isValid: invalid.length === 0, report };
}
