/*
 * Fetches the suite's settings, checks them against the shared schema and puts them into the order
 * in which the strip shows them. The request and the reordering are joined in the query function,
 * so the cache holds records that are already ordered. The query's key is exported along with it,
 * for code that reads or fills the cache directly.
 */
import { queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import { type DocumentSettingsDto, DocumentSettingsDtoSchema } from '../../../shared/records';
import { privateApiClient, responseContract } from '../../connection/http';
import { OMBRA_MODULES } from '../../core/consts';

/** A record that the host would refuse fails here already. */
export const documentApi = {
  // The signal comes from the query, which can thus abort a request that is no longer needed.
  async settingsQuery({ signal }: { signal?: AbortSignal }) {
    const response = await privateApiClient
      .get('document/settings', { signal })
      .then(responseContract(z.object({ data: DocumentSettingsDtoSchema })));
    // The body wraps the record in a `data` field of its own. This takes it out and leaves the
    // rest of the response as it was.
    return { ...response, data: response.data.data };
  },
};

/** Puts the messenger's own module first. */
export function transformDocumentSettingsDtoToDocumentSettings(settings: DocumentSettingsDto): DocumentSettingsDto {
  const modules = settings.ModuleSettings.ModuleUrls;
  const own = modules.find(({ Name }) => Name === OMBRA_MODULES.CORDO);
  // Without the messenger's module the same object is returned, in the order in which it came.
  if (!own) return settings;
  // Compares by identity, so exactly the module that was found is moved and the others keep their
  // order: Mail, Cordo, Tasks becomes Cordo, Mail, Tasks.
  const ModuleUrls = [own, ...modules.filter((module) => module !== own)];
  // Builds copies at each level that changes and leaves the received record untouched.
  return { ...settings, ModuleSettings: { ...settings.ModuleSettings, ModuleUrls } };
}

const baseKey = 'document-settings';

export const documentSettingsQueries = {
  baseKey,
  settingsQuery: () =>
    queryOptions({
      queryKey: [baseKey],
      // Ordering happens here and not on reading, so data put into the cache by hand has to come
      // in the right order already.
      queryFn: async ({ signal }) =>
        transformDocumentSettingsDtoToDocumentSettings((await documentApi.settingsQuery({ signal })).data),
    }),
};
