import '../../ui/theme';
import './waiting.css';
import { plainStorage, StorageMiddleware } from '../core/page-encryption';
import { cookieJarShim } from '../core/storage';

// Stores and format tables read page storage when their module loads, and a bundler may reorder static imports.
// Only a dynamic one is sure to come after the encryption. When that refuses, the host takes over.
if (StorageMiddleware.initialize()) {
  cookieJarShim();
  plainStorage.fillReserve();
  void import('./pageStartup').then(({ pageStartup }) => pageStartup());
}
