import type { Plugin } from 'vite';

/** For each schema, a class for every entity, and the tables that make and take apart their instances. */
const entityClasses = /^\(\(IFC\w+\) => \{$.*?^\}\)\(IFC\w+ \|\| \(IFC\w+ = \{\}\)\);$/gms;
const entityTables =
  /^(FromRawLineData|ToRawLineData|InversePropertyDef|Constructors|TypeInitialisers)\[\d\] = \{$.*?^\};$/gms;

/**
 * Leaves the entity classes of the IFC library out of a worker. Only geometry is asked of it there, and with them it
 * takes a second to start for each file. So `GetLine`, `WriteLine` and `properties` do not work in a built worker.
 * Its licence asks that such changes be told: `licence-texts/web-ifc.notes.txt` does.
 */
export function leanIfcLibrary(): Plugin {
  return {
    name: 'lean-ifc-library',
    transform: {
      filter: { id: /web-ifc-api\.js$/ },
      handler(code) {
        const lean = code.replace(entityClasses, '').replace(entityTables, '');
        if (lean.length > code.length / 4) this.error('The IFC library is no longer written as this plugin expects.');
        return { code: lean, map: null };
      },
    },
  };
}
