import type { ComponentType } from 'react';

import type { LocalContact } from '../../contacts/localContacts';

export interface ContactSectionProps {
  contact: LocalContact;
  isBlocked: boolean;
  isEnded: boolean;
  /** Closes the page and opens the chat with the contact. */
  onMessage: () => void;
}

/** What other areas know of a contact. They stand above this one, and so hand it in. */
export interface ContactSections {
  BusinessCard: ComponentType<ContactSectionProps>;
}
