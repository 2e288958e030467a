/*
 * Sends the project of every field through each format and back. The lists must match exactly, so
 * a test also fails when a field comes back that is marked as having no place.
 */
import { expect, test } from 'vitest';
import { fieldsWithout, lostFields, projectOfEveryField } from './every-field.fixture';
import { readMspXml } from './mspdi/read-schedule';
import { writeMspXml } from './mspdi/write-schedule';
import { openXerFile, readXerSchedule } from './xer/read-schedule';
import { exportXer } from './xer/write-schedule';

test('an XER file returns every field that it has a place for', () => {
  const back = readXerSchedule(openXerFile(exportXer(projectOfEveryField()).bytes));
  expect(lostFields(back)).toEqual(fieldsWithout('notInXer'));
});

test('so does a file for Microsoft Project', () => {
  const back = readMspXml(writeMspXml(projectOfEveryField()));
  expect(lostFields(back)).toEqual(fieldsWithout('notInMspXml'));
});
