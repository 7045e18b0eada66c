import { array, type DecoderType, integer, object, string } from 'decoders';

import { fundingStatus } from '../../../contract/wallet';
import { paymentRoutes, playedKey } from '../../dev/payments/paymentRoutes';
import { isSigned, sign } from '../../dev/payments/signature';
import { type Backend, Refusal } from '../area';

/** In kobo. */
const reportedPayment = object({
  reference: string,
  status: fundingStatus,
  amount: integer,
  currency: string,
});

export type ReportedPayment = DecoderType<typeof reportedPayment>;

const bankList = object({ banks: array(string) });
const accountOwner = object({ holder: string });

interface NewPayment {
  reference: string;
  /** In kobo. */
  amount: number;
  /** Where the page leads in the end. */
  returnTo: string;
}

/** Empty for the provider that the local server plays. */
const address = process.env.PAYMENT_PROVIDER_ADDRESS ?? '';

function keyOf({ vault }: Backend): string {
  if (!address) return playedKey(vault);
  const key = process.env.PAYMENT_PROVIDER_KEY;
  if (!key) throw new Error('Set PAYMENT_PROVIDER_KEY, too: without it nobody can pay.');
  return key;
}

/** Who takes payments for the server, and knows the banks. */
export function createProvider(backend: Backend) {
  const key = keyOf(backend);
  const played = paymentRoutes(backend);
  const send = (path: string, init: RequestInit) =>
    address ? fetch(address + path, init) : played.request(path, init);

  async function read(path: string, fields: Record<string, string> = {}): Promise<unknown> {
    const response = await send(`${path}?${new URLSearchParams(fields)}`, {
      headers: { authorization: `Bearer ${key}` },
      signal: AbortSignal.timeout(5000),
    });
    if (response.status === 404) return null;
    if (!response.ok) throw new Error(`The payment provider answers ${response.status}.`);
    return response.json();
  }

  return {
    /** Reads a message of the provider. */
    open(message: string, signature: string) {
      if (!isSigned(key, 'message', message, signature)) {
        throw new Refusal(403, 'not_signed', 'This message is not from the payment provider.');
      }
      return reportedPayment.verify(JSON.parse(message));
    },

    /** The page where the person pays. */
    pageFor({ reference, amount, returnTo }: NewPayment, ownAddress: string): string {
      const payment = JSON.stringify({ reference, amount, currency: 'NGN', returnTo });
      const query = new URLSearchParams({ payment, signature: sign(key, 'page', payment) });
      return `${address || `${ownAddress}/payments`}/pay?${query}`;
    },

    /** Null until the person has opened the page. */
    async readPayment(reference: string) {
      const found = await read(`/payments/${encodeURIComponent(reference)}`);
      return found === null ? null : reportedPayment.verify(found);
    },

    readBanks: async () => bankList.verify(await read('/banks')).banks,

    /** Whose account it is. The provider may compare it with the name. */
    async readHolder(bank: string, number: string, name: string): Promise<string> {
      const found = await read('/accounts', { bank, number, name });
      if (found === null) {
        throw new Refusal(404, 'no_account', `${bank} has no account with this number.`);
      }
      return accountOwner.verify(found).holder;
    },
  };
}

export type Provider = ReturnType<typeof createProvider>;
