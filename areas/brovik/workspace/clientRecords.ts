/** A job or an invoice, as the page of its client lists it. */
export interface ClientRecord {
  id: string;
  type: 'Order' | 'Invoice';
  /** Of the entry in the client book, if the record was made from one. */
  clientId: string | null;
  clientName: string;
  title: string;
  subtitle: string;
  /** In milliseconds; 0 if unknown. */
  at: number;
  /** What the client still owes, in naira. */
  balance?: number;
  open: () => void;
}
