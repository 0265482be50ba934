import { useState } from 'react';

function createOnce() {
  const done = new Set<string>();
  return (key: string, action: () => void): void => {
    if (done.has(key)) return;
    done.add(key);
    try {
      action();
    } catch {
      // A report must not interrupt the action that it describes.
    }
  };
}

/** Returns `report(key, action)`, which runs each key's action once in the component's life. */
export const useOncePerMount = () => useState(createOnce)[0];
