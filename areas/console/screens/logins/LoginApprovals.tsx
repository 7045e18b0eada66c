import { Block } from '../pieces/Block';

/** The title of all blocks down to the login protection. */
export const LoginApprovals = () => <Block title="LOGIN APPROVAL REQUESTS" />;
