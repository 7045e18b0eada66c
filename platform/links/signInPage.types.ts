interface SignInRequest {
  /** The page's address. */
  page: string;
  /** The name by which the page knows the app. */
  clientId: string;
  scopes: string[];
  /** The app's own link, which leads back from the page. */
  link: string;
}

/** What the provider gives tokens for, to whoever also has the verifier. */
interface SignInCode {
  code: string;
  verifier: string;
  returnAddress: string;
}

/** Shows a provider's page, where the person signs in and allows the app what it asks for. */
export type OpenSignInPage = (
  request: SignInRequest,
) => Promise<SignInCode | 'cancelled' | 'failed'>;
