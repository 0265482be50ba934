import { formatMinutesSeconds } from '@shared/text/clock-text';
import { joinFacts } from '@shared/text/join-facts';
import { use, useEffect, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Input } from '@/components/ui';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { StudioFieldValidity } from '../hooks/use-field-validity';

interface TimeInputProps {
  label: string;
  hint?: string | undefined;
  seconds: number | undefined;
  /** Null for a text that can't be read. */
  read: (text: string) => number | null;
  /** Undefined while the text can't be read. */
  onChange: (seconds: number | undefined) => void;
}

/** Minutes and seconds. While its text can't be read, it blocks saving, closing and signing out. */
export function TimeInput({ label, hint, seconds, read, onChange }: TimeInputProps) {
  const { t } = useTranslation();
  const id = useId();
  const report = use(StudioFieldValidity);
  const [typed, setTyped] = useState<string>();
  const [hasFocus, setFocus] = useState(false);
  const [known, setKnown] = useState(seconds);
  if (known !== seconds) {
    setKnown(seconds);
    if (!hasFocus) setTyped(undefined);
  }
  // An emptied field is right where it leaves no value: a client may have none.
  const isEmpty = typed === '' && seconds === undefined;
  const isInvalid = typed !== undefined && !isEmpty && read(typed) === null;

  useEffect(() => {
    report(id, !isInvalid);
    return () => report(id, true);
  }, [report, id, isInvalid]);
  useWindowCloseSave(
    () => isInvalid,
    () => Promise.reject(new Error(t('programStudio.invalidTime'))),
    {
      getDraft: () => typed ?? '',
      discard() {
        setTyped(undefined);
        return true;
      },
    },
  );

  return (
    <Input
      inputMode="decimal"
      label={label}
      hint={joinFacts(hint, t('programStudio.timeInputHelp'))}
      error={isInvalid ? t('programStudio.invalidTime') : undefined}
      value={typed ?? (seconds === undefined ? '' : formatMinutesSeconds(seconds))}
      onFocus={() => setFocus(true)}
      onChange={({ target }) => {
        setTyped(target.value);
        onChange(read(target.value) ?? undefined);
      }}
      onBlur={() => {
        setFocus(false);
        if (!isInvalid) setTyped(undefined);
      }}
    />
  );
}
