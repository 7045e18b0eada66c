import { randomUUID } from 'node:crypto';

export interface Attachment {
  name: string;
  text: string;
}

interface Mail {
  to: string;
  subject: string;
  text: string;
  attachment?: Attachment;
}

interface SentMail extends Mail {
  id: string;
  sentAt: Date;
}

/** Few, as attachments can be large. */
const remembered = 20;

/** Replaces the service that delivers e-mails. They only appear on the development page. */
export class MailService {
  private sent: SentMail[] = [];

  send(mail: Mail): void {
    this.sent = [{ ...mail, id: randomUUID(), sentAt: new Date() }, ...this.sent];
    this.sent.length = Math.min(this.sent.length, remembered);
  }

  /** The newest first. */
  list(): readonly SentMail[] {
    return this.sent;
  }
}
