import type Backbone from 'backbone';
import { LANGUAGES, type Language } from '../../../shared/records';
import { BaseCollection } from '../../connection/rest';

/** Those of the server's languages that this program speaks: any other would be stored, and then shown in Russian. */
export class LanguagesCollection extends BaseCollection<Backbone.Model<Language>> {
  override url = '/lang/list';

  override parse(answer: { data?: unknown } | null): readonly Language[] {
    const served = Array.isArray(answer?.data) ? answer.data : [];
    return LANGUAGES.filter(({ code }) => served.some((language) => language?.code === code));
  }
}
