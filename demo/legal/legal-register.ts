import type { LegalDocumentVersion, LegalReceipt, LegalRequirement } from '@shared/legal/legal';
import type { Language } from '@shared/text/language';
import type { Documents } from '../company/documents';
import { COMPANY_SUBJECTS, legalDocument, PERSONAL_SUBJECTS, type Subject } from './legal-texts';

/** Who agrees: a person, or with `companyId` the company that they represent. */
export interface Party {
  readonly userId: string;
  readonly companyId: string | null;
}

export interface Erasure {
  readonly id: string;
  readonly scope: string;
  readonly status: 'completed';
  readonly cutoff_at: string;
  readonly items: readonly { readonly table: string; readonly id: string }[];
}

/** The current editions of the legal texts, and who accepted or withdrew what. */
export class LegalRegister {
  constructor(private readonly documents: Documents) {}

  /** Publishes the next edition of a text; earlier acceptances no longer cover it. */
  supersede(kind: Subject['kind']): void {
    this.documents.replace('legal-edition', kind, { edition: this.#edition(kind) + 1 });
  }

  /** Every document that the party may accept now, in both languages. */
  current(party: Party): LegalDocumentVersion[] {
    return (['de', 'en'] as const).flatMap((locale) => this.#published(party, locale));
  }

  requirements(party: Party, locale: Language): LegalRequirement[] {
    const current = this.current(party);
    return this.#published(party, locale).map((document) => {
      const { kind, scope } = document;
      const latest = this.receipts(party).find(
        (each) => each.kind === kind && each.scope === scope,
      );
      const accepted = current.find(({ id }) => id === latest?.document_id);
      if (latest?.withdrawn_at)
        return { kind, scope, status: 'withdrawn', document, acceptance: latest };
      // What was accepted is shown as it was read, also in the other language.
      if (latest && accepted)
        return { kind, scope, status: 'accepted', document: accepted, acceptance: latest };
      return { kind, scope, status: 'pending', document, acceptance: null };
    });
  }

  /** The newest first. */
  receipts({ userId, companyId }: Party): LegalReceipt[] {
    return this.#all<LegalReceipt>('legal-receipts', companyId ?? userId).reverse();
  }

  store(receipt: LegalReceipt): LegalReceipt {
    this.documents.merge('legal-receipts', receipt.company_id ?? receipt.actor_id, {
      [receipt.id]: receipt,
    });
    return receipt;
  }

  erasures(userId: string): Erasure[] {
    return this.#all<Erasure>('legal-erasures', userId);
  }

  storeErasure(userId: string, erasure: Erasure): void {
    this.documents.merge('legal-erasures', userId, { [erasure.id]: erasure });
  }

  /** Only this class writes these documents, so it knows their shape. */
  #all<Entry>(name: string, owner: string): Entry[] {
    return Object.values(this.documents.read(name, owner)) as Entry[];
  }

  #edition(kind: Subject['kind']): number {
    return Number(this.documents.read('legal-edition', kind).edition ?? 1);
  }

  #published({ companyId }: Party, locale: Language): LegalDocumentVersion[] {
    return (companyId ? COMPANY_SUBJECTS : PERSONAL_SUBJECTS).map((subject) =>
      legalDocument(subject, locale, this.#edition(subject.kind), companyId),
    );
  }
}

export const receiptFor = (
  document: LegalDocumentVersion,
  act: Pick<LegalReceipt, 'id' | 'actor_id' | 'actor_name' | 'accepted_at'>,
): LegalReceipt => ({
  ...act,
  kind: document.kind,
  scope: document.scope,
  document_id: document.id,
  document_hash: document.sha256,
  company_id: document.company_id,
  withdrawn_at: null,
  document,
});
