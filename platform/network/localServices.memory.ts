/** The services that run for as long as the tests do. */
export const localServicesAddress = process.env.TEST_SERVICES_ADDRESS ?? 'http://127.0.0.1:1';
