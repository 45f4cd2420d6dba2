/*
 * Finds the settings record with a name; the cast narrows its type to the variant of that name.
 */
import type { SettingsRecord } from '../../model/records/settings-record';
import type { Tables } from './data';

export const settingsNamed = <Name extends SettingsRecord['name']>(
  { settings }: Pick<Tables, 'settings'>,
  name: Name,
) =>
  settings.findOne((record) => record.name === name) as Extract<SettingsRecord, { name: Name }> | undefined;
