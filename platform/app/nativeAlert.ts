/** The toolkit's own alert. In a browser it shows nothing. */
export { Alert as nativeAlert } from 'react-native';
