/** Stands in for the device's keystore in benchmarks. */
export { keyValue as secrets } from '../storage/keyValue.memory';
