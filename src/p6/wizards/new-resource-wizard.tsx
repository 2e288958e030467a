/*
 * Collects a new resource over several pages and adds it in one commit at the end. The draft is a
 * complete resource in this component's state, passed from page to page and replaced as the user
 * types. A missing or used ID blocks finishing. After a successful commit the wizard closes and
 * the Resources window is shown with the new resource as the current one.
 */
import { useState } from 'react';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import { addRecord } from '../../core/edits/change-records';
import { newResource } from '../../core/edits/resources';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { closeP6Dialog, p6UiStore } from '../../state/p6-ui-store';
import { currentResourceStore } from '../resources/current-resource';
import { IdAndNamePage, idFault } from './common-pages';
import {
  ResourceCalendarPage,
  ResourceCodesPage,
  ResourceRolesPage,
  ResourceSummary,
  ResourceTypePage,
  UnitsAndPricesPage,
} from './resource-pages';
import { WizardFrame } from './wizard-frame';

/** Asks for a resource with its prices, calendar, roles and codes, and adds it at once. */
export function NewResourceWizard({ schedule }: { schedule: Schedule }) {
  // The proposed name is emptied so that the field shows its placeholder; finishing fills in a
  // name if none was typed.
  const [resource, set] = useState((): Resource => ({ ...newResource(schedule), name: '' }));
  const { code, name, unit } = resource;
  const fault = idFault('Resource', code, (wanted) => schedule.resources.some((other) => other.code === wanted));
  const finish = () => {
    // Blank text falls back to a usable value: a unit of two spaces trims to '' and is stored as
    // "unit". The code has no fallback because a blank one is already a fault.
    const named = {
      ...resource,
      code: code.trim(),
      name: name.trim() || 'New Resource',
      unit: unit.trim() || 'unit',
    };
    // When the commit fails, nothing below runs and the draft stays on screen.
    if (!commitSchedule((now) => addRecord(now, 'resources', named), `Add resource ${named.code}`)) return;
    closeP6Dialog();
    // The new resource is made current before its window is shown, so the window already finds it
    // selected.
    currentResourceStore.setState({ id: named.id });
    p6UiStore.getState().show('resources');
    setStatusText(`Added resource ${named.code}.`);
  };
  // The pages get the state setter itself, which replaces the draft instead of merging into it. A
  // page must pass a whole resource, as the first page does by spreading the old one under its
  // changed fields.
  const page = { schedule, resource, set };
  return (
    <WizardFrame
      title="New Resource"
      onFinish={finish}
      canFinish={fault === null}
      pages={[
        [
          'Resource ID and Name',
          <IdAndNamePage
            key="id"
            noun="Resource"
            code={code}
            name={name}
            onChange={(fields) => set({ ...resource, ...fields })}
            fault={fault}
          />,
        ],
        ['Resource Type', <ResourceTypePage key="type" {...page} />],
        ['Units and Prices', <UnitsAndPricesPage key="prices" {...page} />],
        ['Calendar', <ResourceCalendarPage key="calendar" {...page} />],
        ['Roles', <ResourceRolesPage key="roles" {...page} />],
        ['Resource Codes', <ResourceCodesPage key="codes" {...page} />],
        ['Finish', <ResourceSummary key="finish" {...page} fault={fault} />],
      ]}
    />
  );
}
