/*
 * Shows the outcome of configuration tests as coloured lines that open to show details.
 * testAllConfigs decides between AllCoaches, with a summary for each coach, and OneCoach, with a
 * score and the separate findings. Both end in Result, which remembers for itself whether it is
 * open. The data belong to configTesterSvc and SocketSvc and are only read here, which is why
 * lists are copied before they are sorted.
 */
import type { ComponentChildren } from 'preact'
import { useState } from 'preact/hooks'
import type { ConfigFinding } from '../../app/config/CoachConfig'
import type { TestSummary } from '../../app/config/configTesterSvc'
import { touch } from '../../app/core/gestures'
import { isRecord } from '../../common/records'
import { BoxHead } from '../parts/boxHead'
import { Choice } from '../parts/choice'
import { EntryRow } from '../parts/entryRow'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'

/** What the test of a configuration has found, or that of all coaches. */
export function ConfigTester() {
  const { RootState, configLoaderSvc, configTesterSvc } = useServices()
  const { testAllConfigs } = configLoaderSvc
  // The test is stopped before the screen changes, so it is told to end while this page is still
  // the current one.
  const selectAnother = () => {
    configTesterSvc.stopTest()
    RootState.changeScreen('manualFloorplanSelection', 'footer')
  }
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead title="Test Results" />
        {testAllConfigs ? <AllCoaches /> : <OneCoach />}
        <div class="keyRow">
          <button class="bttn" {...touch(selectAnother)}>
            Select New Floorplan
          </button>
          {testAllConfigs && (
            <button class="bttn" {...touch(() => configTesterSvc.exportThoughEmail())}>
              Export
            </button>
          )}
        </div>
      </section>
    </div>
  )
}

function AllCoaches() {
  const { testAllResults, exclusionList } = useServices().configTesterSvc
  // Kept in the component, so the choice is back at Results whenever AllCoaches is mounted anew.
  const [page, changePage] = useState<'testResults' | 'exclusionList'>('testResults')
  // Lowest score first: 75, 40 and 101 become 40, 75, 101, which puts coaches without a
  // configuration behind the tested ones.
  const worstFirst = [...testAllResults].sort((one, other) => one.score - other.score)
  return (
    <>
      <Choice
        options={[
          ['testResults', 'Results'],
          ['exclusionList', 'Exempt'],
        ]}
        current={page}
        choose={changePage}
      />
      {page === 'testResults' && worstFirst.map((summary, i) => <Coach key={i} {...summary} />)}
      {page === 'exclusionList' && exclusionList.map((summary, i) => <Coach key={i} {...summary} isExempt />)}
    </>
  )
}

/**
 * isExempt is taken out of the summary and does no more than drop the score. Otherwise a score of
 * 100 is listed and one of 101 is not.
 */
function Coach({ isExempt, ...summary }: TestSummary & { isExempt?: true }) {
  const { manufacturer, model, ver, floorplan, score, scoreColor } = summary
  return (
    <Result label={`${manufacturer} ${model} ${ver} ${floorplan}`} color={scoreColor}>
      <Readings
        of={[
          ['Floorplan:', floorplan],
          ['Version:', ver],
          // A coach that nobody knows has no configuration to test.
          !isExempt && score < 101 && ['Score:', score],
        ]}
      />
    </Result>
  )
}

function OneCoach() {
  const { SocketSvc, configTesterSvc } = useServices()
  // Until finishedTesting is set, placeholders stand for the name and the score. The findings do
  // not wait for it and are listed as far as they are known.
  const { finishedTesting, floorplan, score, scoreColor } = configTesterSvc
  // The lowest scores come first here too. The copy keeps the order of compiledErrors in SocketSvc
  // as it is.
  const findings = [...SocketSvc.compiledErrors].sort((one, other) => one.score - other.score)
  return (
    <>
      <Readings
        of={[
          ['Floorplan Name:', finishedTesting ? floorplan : <Pending>Getting floorplan name......</Pending>],
          [
            'Score:',
            finishedTesting ? (
              <span style={{ backgroundColor: scoreColor }}>{score}%</span>
            ) : (
              <Pending>Testing......</Pending>
            ),
          ],
        ]}
      />
      {findings.map((finding, i) => (
        <Finding key={i} {...finding} />
      ))}
    </>
  )
}

const Pending = ({ children }: { children: string }) => <span class="quiet">{children}</span>

/**
 * The severity goes straight into the background of the line, so it has to be a colour that CSS
 * understands.
 */
function Finding({ severity, object, type, error }: ConfigFinding) {
  // The object of a finding can be a record or a bare value. A record supplies its name and
  // circuit; a bare "pump" becomes the name itself and has no circuit. The circuit is tested
  // against undefined below, so a circuit 0 is still listed.
  const { name, circuit } = isRecord(object) ? object : { name: object }
  return (
    <Result label={`Error: ${error}`} color={severity}>
      <Readings
        of={[
          ['Name:', String(name ?? '')],
          type && ['Location:', type],
          circuit !== undefined && ['Circuit:', String(circuit)],
        ]}
      />
    </Result>
  )
}

interface ResultLine {
  label: string
  /** How bad it is. */
  color: string
  /**
   * The details, put into the page only while the line is open.
   */
  children: ComponentChildren
}

/** A line that opens its details. */
function Result({ label, color, children }: ResultLine) {
  // Each line has its own state and starts closed, so opening one does not close another.
  const [isOpen, setOpen] = useState(false)
  return (
    <div class="result" style={{ backgroundColor: color }}>
      <EntryRow label={label} isOpen={isOpen} {...touch(() => setOpen(!isOpen))} />
      {isOpen && children}
    </div>
  )
}
