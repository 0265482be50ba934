/*
 * Builds the demo's legal documents from fixed texts in two languages. `legalDocument` picks a
 * text by kind and language, puts the edition in front of it and derives the hash and the id from
 * the result. Nothing here is stored or random, so the same arguments give the same document again
 * and an acceptance can refer to it by id and hash. The two exported lists name the subjects for a
 * company and for a person, the latter with one consent for each entry of `HEALTH_DATA`.
 */
import { createHash } from 'node:crypto';
import type { LegalDocumentVersion } from '@shared/legal/legal';
import type { Language } from '@shared/text/language';

/** One thing to agree to, whatever its edition and language. */
export interface Subject {
  readonly kind: 'terms' | 'privacy' | 'avv' | 'health_consent';
  /**
   * Changes the wording only where it is a key of `HEALTH_DATA`; the texts of the other kinds
   * ignore it.
   */
  readonly scope: string;
}

/**
 * The worded part of a document. These four fields, with the edition line added to the text, are
 * what the hash covers.
 */
type Texts = Pick<LegalDocumentVersion, 'title' | 'text' | 'annexes' | 'declaration'>;

/**
 * The keys are the scopes of the health consents, so a new entry adds a consent to
 * `PERSONAL_SUBJECTS` by itself. The German words follow "deiner", "deine" and "meiner" in the
 * templates, so a new one must fit these endings, as a plural does.
 */
const HEALTH_DATA: Readonly<Record<string, Record<Language, string>>> = {
  body: { en: 'body measurements', de: 'Körpermaße' },
  activity: { en: 'training data', de: 'Trainingsdaten' },
  nutrition: { en: 'nutrition data', de: 'Ernährungsdaten' },
  sleep: { en: 'sleep data', de: 'Schlafdaten' },
};

export const COMPANY_SUBJECTS: readonly Subject[] = [{ kind: 'avv', scope: 'company' }];

export const PERSONAL_SUBJECTS: readonly Subject[] = [
  { kind: 'terms', scope: 'general' },
  { kind: 'privacy', scope: 'general' },
  ...Object.keys(HEALTH_DATA).map((scope) => ({ kind: 'health_consent' as const, scope })),
];

/** Invented for the demo; none of this is legal advice. */
const TEXTS: Record<Subject['kind'], Record<Language, (data?: string) => Texts>> = {
  terms: {
    en: () => ({
      title: 'Terms of use',
      text: '1. You use the service for coaching only.\n2. You keep your credentials to yourself.\n3. Either side may end the agreement with one month’s notice.',
      annexes: [],
      declaration: 'I accept the terms of use.',
    }),
    de: () => ({
      title: 'Nutzungsbedingungen',
      text: '1. Du nutzt den Dienst nur für Coaching.\n2. Du hältst deine Zugangsdaten geheim.\n3. Beide Seiten können mit einer Frist von einem Monat kündigen.',
      annexes: [],
      declaration: 'Ich nehme die Nutzungsbedingungen an.',
    }),
  },
  privacy: {
    en: () => ({
      title: 'Privacy notice',
      text: 'We store your account data to provide the service. You may ask for a copy, a correction or its deletion at any time.',
      annexes: [],
      declaration: '',
    }),
    de: () => ({
      title: 'Datenschutzhinweise',
      text: 'Wir speichern deine Kontodaten, um den Dienst zu erbringen. Du kannst jederzeit Auskunft, Berichtigung oder Löschung verlangen.',
      annexes: [],
      declaration: '',
    }),
  },
  avv: {
    en: () => ({
      title: 'Data processing agreement',
      text: '1. We process your clients’ data only on your instructions.\n2. We report a breach within 24 hours.\n3. When the agreement ends, we return or erase all data.',
      annexes: [
        'Annex 1: Safeguards\nData is encrypted in transit and at rest.',
        'Annex 2: Subprocessors\nOne hosting provider in the European Union.',
      ],
      declaration: 'I conclude this agreement for the company.',
    }),
    de: () => ({
      title: 'Auftragsverarbeitungsvertrag',
      text: '1. Wir verarbeiten die Daten deiner Klienten nur nach deiner Weisung.\n2. Wir melden eine Verletzung innerhalb von 24 Stunden.\n3. Endet der Vertrag, geben wir alle Daten zurück oder löschen sie.',
      annexes: [
        'Anlage 1: Schutzmaßnahmen\nDaten werden verschlüsselt übertragen und gespeichert.',
        'Anlage 2: Unterauftragnehmer\nEin Hosting-Anbieter in der Europäischen Union.',
      ],
      declaration: 'Ich schließe diesen Vertrag für das Unternehmen.',
    }),
  },
  health_consent: {
    // `data` is the phrase from `HEALTH_DATA` in the same language: scope `sleep` gives the title
    // "Consent to processing your sleep data".
    en: (data) => ({
      title: `Consent to processing your ${data}`,
      text: `We process your ${data} to show you your progress. You may withdraw this consent at any time.`,
      annexes: [],
      declaration: `I consent to the processing of my ${data}.`,
    }),
    de: (data) => ({
      title: `Einwilligung zur Verarbeitung deiner ${data}`,
      text: `Wir verarbeiten deine ${data}, um dir deinen Fortschritt zu zeigen. Du kannst diese Einwilligung jederzeit widerrufen.`,
      annexes: [],
      declaration: `Ich willige in die Verarbeitung meiner ${data} ein.`,
    }),
  },
};

/**
 * The digest depends on the order of the keys, because `JSON.stringify` writes them in insertion
 * order. Reordering the fields of a text changes its hash and id although no word has changed.
 */
const sha256 = (value: unknown) => createHash('sha256').update(JSON.stringify(value)).digest('hex');

/** Id and hash follow from the text, so a new edition is a new document. */
export function legalDocument(
  { kind, scope }: Subject,
  locale: Language,
  edition: number,
  companyId: string | null,
): LegalDocumentVersion {
  const { text, ...others } = TEXTS[kind][locale](HEALTH_DATA[scope]?.[locale]);
  // The edition line is part of the hashed text, so edition 2 differs from edition 1 in id and
  // hash even if the wording is the same.
  const texts = {
    ...others,
    text: `${locale === 'de' ? 'Fassung' : 'Edition'} ${edition}\n\n${text}`,
  };
  // The id also covers the company: two companies get the same `sha256` for the same text but
  // different ids. The pattern takes the first 30 of 64 hex digits and sets a 4 and an a between
  // them to give the shape of a version 4 UUID. A digest that begins with
  // 0123456789abcdef0123456789abcd becomes 01234567-89ab-4cde-af01-23456789abcd.
  return {
    id: sha256([texts, companyId]).replace(
      /^(.{8})(.{4})(.{3})(.{3})(.{12}).*/,
      '$1-$2-4$3-a$4-$5',
    ),
    sha256: sha256(texts),
    kind,
    scope,
    company_id: companyId,
    ...texts,
  };
}
