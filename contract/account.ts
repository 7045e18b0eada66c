import { apiPath } from './api';

export const deleteAccount = apiPath<{ confirm: true }>('POST', '/push/account/delete');
